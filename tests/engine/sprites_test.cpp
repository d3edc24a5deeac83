#include "engine/sprites.hpp"

#include <gtest/gtest.h>

namespace engine {
// Cards of a deal shrink one after the other; only those that have landed are worth a drawing of their own.
TEST(Sprites, WhatOnlyPassesAScaleIsNotDrawnForIt) {
  int drawn = 0;
  Sprites sprites([](Bitmap bitmap) {
    auto texture = std::make_unique<Texture>();
    texture->w = bitmap.w, texture->h = bitmap.h;
    return texture;
  });
  const auto show = [&](float scale) {
    return sprites.Get(1, scale, Haste::Now, [&] { return [&](float) {
                                                     return ++drawn, Drawn{Bitmap(2, 2), {}};
                                                   }; })
        ->scale;
  };
  show(1);
  for (int frame = 0; frame < 12; ++frame) {
    sprites.NextFrame();
    for (int card = 0; card < 3; ++card) show(1 - .05f * float(std::clamp(frame - 3 * card, 0, 5)));
    if (frame < 6) EXPECT_EQ(drawn, 1) << frame;
  }
  EXPECT_EQ(drawn, 2);
  EXPECT_EQ(show(.75f), .75f);
}
}
