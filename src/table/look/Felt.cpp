#include "table/look/Felt.hpp"

#include "engine/material.hpp"
#include "engine/painter.hpp"
#include "engine/rows.hpp"
#include "engine/template.hpp"

namespace cribbage {
using namespace engine;
REGISTER(Felt)

// The cloth between two rails of wood, under a lamp.
class FeltPicture {
 public:
  FeltPicture(Vec size, float rail, float scale)
      : size(size), rail(rail), scale(scale), x{int(std::lround(size.x * scale)), .5f / scale, 1 / scale} {
    for (int i = 0; i < x.count; ++i) across.push_back(Fading((x[i] - size.x / 2) / (size.x * .62f)));
  }
  Bitmap Draw() const {
    return ShadedRows(x.count, int(std::lround(size.y * scale)), [&](int y, auto row) { Shade(y, row); });
  }

 private:
  // One row of a material: between two tones, and how much light it throws back.
  struct Strip {
    Tone dark, bright;
    Row way, light;
  };
  static float Fading(float away) { return std::exp(-away * away * 1.35f); }
  Strip Cloth(float y, float fromRail, const Row& lamp) const;
  Strip Rail(float y, float lip) const;
  void Shade(int y, std::span<uint32_t> row) const;

  Vec size;
  float rail, scale;
  Columns x;
  Row across;  // the lamp's light
  CloudRows nap{x * .8f}, tufts{x * .2f}, wear{x * (1 / 60.f)};
  WoodRows wood{x};
};

FeltPicture::Strip FeltPicture::Cloth(float y, float fromRail, const Row& lamp) const {
  const float shade = y < size.y / 2 ? Soft(34, 0, fromRail) * .55f : Soft(12, 0, fromRail) * .40f;
  Strip strip{Hex(0x1b543e), Hex(0x357c5a), lamp, nap.At(y * .8f)};
  const Row tuft = tufts.At(y / 3), worn = wear.At(y / 40);
  for (size_t i = 0; i < lamp.size(); ++i) {
    strip.way[i] = std::clamp(lamp[i] - .35f, 0.f, 1.f);
    strip.light[i] = (.90f + .07f * strip.light[i] + .05f * tuft[i] + .05f * worn[i]) * (1 - shade);
  }
  return strip;
}

FeltPicture::Strip FeltPicture::Rail(float y, float lip) const {
  const bool upper = y < size.y / 2;
  const float light = lip < 2.2f ? 1
                      : upper    ? .80f + .35f * Soft(16, 3, lip) * Soft(0, 3, lip)
                                 : .85f + .55f * Soft(9, 3, lip) * Soft(0, 2, lip);
  const Row even(size_t(x.count), light);
  if (lip < 2.2f) return {Hex(0x1d0f08), Hex(0x1d0f08), even, even};
  return {Hex(0x3a1f11), Hex(0x7b4a2a), wood.At(upper ? y : y + 700), even};
}

void FeltPicture::Shade(int line, std::span<uint32_t> row) const {
  const float y = (float(line) + .5f) / scale, inside = std::min(y - rail, size.y - rail - y);
  const float down = .80f * Fading((y - size.y * .47f) / (size.y * .78f));
  Row lamp = across;
  for (float& light : lamp) light = .42f + light * down;
  const Strip strip = inside > 0 ? Cloth(y, inside, lamp) : Rail(y, -inside);
  for (size_t i = 0; i < row.size(); ++i) {
    const Tone c = Blend(strip.dark, strip.bright, strip.way[i]) * (strip.light[i] * lamp[i]);
    const float dither = (Grit(int(i), line) - .5f) / 255;
    row[i] = Packed({c.r * 1.04f + dither, c.g + dither, c.b * .93f + dither});
  }
}

void Felt::Draw(Painter& painter, Vec size) {
  painter.Computed(fmt::format("felt {} {} {}", size.x, size.y, rail), [size, edge = rail](float scale) {
    return Drawn{FeltPicture(size, edge, scale).Draw(), {}};
  });
}
}
