#include <gtest/gtest.h>

#include "engine/painter.hpp"

namespace engine {
// Where there is ink, in units of the text's box.
static Box InkOf(const Drawn& drawn, float scale) {
  Vec from{1e9f, 1e9f}, to{-1e9f, -1e9f};
  for (int y = 0; y < drawn.bitmap.h; ++y)
    for (int x = 0; x < drawn.bitmap.w; ++x)
      if (drawn.bitmap.At(x, y) >> 24 > 127) {
        from = {std::min(from.x, float(x)), std::min(from.y, float(y))};
        to = {std::max(to.x, float(x + 1)), std::max(to.y, float(y + 1))};
      }
  return {(from.x - drawn.corner.x) / scale, (from.y - drawn.corner.y) / scale, (to.x - from.x) / scale,
          (to.y - from.y) / scale};
}

TEST(Text, StandsWhereItIsAlignedAtEveryScale) {
  const TextStyle& style = TheTheme().texts.at("title");
  const Vec size{600, 90};
  for (const float scale : {.5f, .667f, 1.f, 1.7f}) {
    const auto ink = [&](Align align) { return InkOf(DrawText("HOH", style, style.color, align, size, scale), scale); };
    const Box left = ink(Align::Left), middle = ink(Align::Center), right = ink(Align::Right);
    EXPECT_NEAR(left.x, 0, 5) << scale;
    EXPECT_NEAR(middle.x + middle.w / 2, size.x / 2, 3) << scale;
    EXPECT_NEAR(right.x + right.w, size.x, 5) << scale;
    EXPECT_NEAR(middle.y + middle.h / 2, size.y / 2, 3) << scale;
  }
}

TEST(Text, EmojisTakeTheRoomThatTheyFill) {
  const TextStyle& style = TheTheme().texts.at("title");
  const std::string faces = "\U0001F600\U0001F600\U0001F600";
  for (const float scale : {.667f, 1.f, 2.f}) {
    const Box ink = InkOf(DrawText(faces, style, style.color, Align::Center, {600, 90}, scale), scale);
    EXPECT_NEAR(ink.x + ink.w / 2, 300, 3) << scale;
    EXPECT_NEAR(ink.w, MeasureText(faces, style).x, 12) << scale;
  }
}
}
