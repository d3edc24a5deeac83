#include <gtest/gtest.h>

#include "engine/material.hpp"
#include "engine/rows.hpp"

namespace engine {
// The formulas, for a single pixel.
static float Cloud(float x, float y) {
  const float fx = std::floor(x), fy = std::floor(y);
  const int i = int(fx), j = int(fy);
  float u = x - fx, w = y - fy;
  u = u * u * (3 - 2 * u), w = w * w * (3 - 2 * w);
  return (Grit(i, j) * (1 - u) + Grit(i + 1, j) * u) * (1 - w) +
         (Grit(i, j + 1) * (1 - u) + Grit(i + 1, j + 1) * u) * w;
}
static float WoodGrain(float x, float y) {
  const float bend = 2.6f * Cloud(x / 420, y / 70) + .7f * Cloud(x / 130, y / 18);
  const float ring = .5f + .5f * std::sin((y / 17 + bend) * 6.283f);
  const float fibre = Cloud(x / 46, y * 1.1f), pore = Cloud(x / 20 + 40, y * .9f + 9);
  return std::clamp(.28f + .36f * ring + .34f * fibre - (pore > .8f ? (pore - .8f) * 1.9f : 0), 0.f, 1.f);
}

TEST(Surface, RowsShowTheSameGrainAsSinglePixels) {
  const auto expectSame = [](const Row& row, Columns columns, float y, auto plain) {
    ASSERT_EQ(row.size(), size_t(columns.count));
    for (int i = 0; i < columns.count; ++i)
      ASSERT_NEAR(row[size_t(i)], plain(columns[i], y), .004) << columns[i] << " " << y;
  };
  for (const Columns columns : {Columns{700, .5f, 1}, Columns{300, -61.3f, 1.7f}, Columns{200, 613, .31f}, Columns{}})
    for (const float y : {-70.4f, -.5f, 0.f, 17.2f, 1033.7f}) {
      expectSame(CloudRows(columns).At(y), columns, y, Cloud);
      expectSame(WoodRows(columns).At(y), columns, y, WoodGrain);
    }
}

// In a large panel most pixels are taken from their neighbours, in a small one hardly any.
TEST(Surface, CornersLookTheSameInPanelsOfAnySize) {
  for (auto [name, surface] : TheTheme().surfaces) {
    surface.bottom = surface.top, surface.borderLow = surface.border;
    const float side = 2 * std::max(20.f, surface.radius) + 2;
    const Drawn small = DrawSurface(surface, {side, side}, 1), large = DrawSurface(surface, {500, 400}, 1);
    const int corner = int(small.corner.x + side / 2);
    int most = 0;
    for (int y = 0; y < corner; ++y)
      for (int x = 0; x < corner; ++x)
        for (int channel = 0; channel < 32; channel += 8) {
          const auto shown = [&](uint32_t c) { return int(c >> channel & 255) * (channel < 24 ? int(c >> 24) : 255); };
          most = std::max(most, std::abs(shown(small.bitmap.At(x, y)) - shown(large.bitmap.At(x, y))) / 255);
        }
    EXPECT_LE(most, 1) << name;
  }
}
}
