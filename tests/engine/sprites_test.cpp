#include "engine/sprites.hpp"

#include <gtest/gtest.h>

#include <semaphore>

#include "engine/workers.hpp"

namespace engine {
static std::unique_ptr<Texture> Hang(std::shared_ptr<const Drawn> drawn) {
  auto texture = std::make_unique<Texture>();
  texture->w = drawn->bitmap.w, texture->h = drawn->bitmap.h;
  return texture;
}

// Cards of a deal shrink one after the other; only those that have landed are worth a drawing of their own.
TEST(Sprites, WhatOnlyPassesAScaleIsNotDrawnForIt) {
  int drawn = 0;
  Sprites sprites(Hang);
  const auto show = [&](float scale) {
    return sprites
        .Get(1, scale, 0, Haste::Now, [&] { return [&](float) {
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

// Nobody waits for a dialog that fades in, but once it is seen it isn't empty.
TEST(Sprites, WhatIsHardlyVisibleIsDrawnMeanwhile) {
  Sprites sprites(Hang);
  std::binary_semaphore brush(0);
  const auto show = [&](Haste haste, float scale) {
    sprites.NextFrame();
    return sprites.Get(2, scale, 0, haste, [&] {
      return [&](float asked) { return brush.acquire(), Drawn{Bitmap(int(asked), 2), {}}; };
    });
  };
  EXPECT_EQ(show(Haste::None, 10), nullptr);
  EXPECT_EQ(show(Haste::None, 11), nullptr);
  brush.release();
  const Sprite* small = show(Haste::UnlessAnother, 12);
  ASSERT_TRUE(small);
  EXPECT_EQ(small->scale, 10);
  for (int frame = 0; frame < 5; ++frame) EXPECT_EQ(show(Haste::UnlessAnother, 20), small);  // grown, and no better yet
  brush.release();
  WaitForWorkers();
  EXPECT_EQ(show(Haste::UnlessAnother, 20)->scale, 20);
}

// A card that is dealt reaches its size only in the hand.
TEST(Sprites, WhatMovesInIsDrawnOnceForWhereItWillRest) {
  Sprites sprites(Hang);
  int drawn = 0;
  const auto draw = [&](float) { return ++drawn, Drawn{Bitmap(2, 2), {}}; };
  DrawAhead(3, 1, draw);
  WaitForWorkers();
  for (const float scale : {.9f, .95f, .99f, 1.f, 1.f}) {
    sprites.NextFrame();
    EXPECT_EQ(sprites.Get(3, scale, 0, Haste::UnlessAnother, [&] { return draw; })->scale, 1);
  }
  EXPECT_EQ(drawn, 1);
}

TEST(Sprites, WhatOpensIsDrawnOnceForItsOwnSize) {
  for (const auto haste : {Haste::Now, Haste::UnlessAnother, Haste::None}) {
    Sprites sprites(Hang);
    std::atomic<int> drawn = 0;
    const Sprite* shown = nullptr;
    for (const float scale : {.6f, .8f, .9f, 1.f, 1.f, 1.f}) {
      sprites.NextFrame();
      const auto key = uint64_t(4) + uint64_t(haste);
      shown = sprites.Get(key, scale, 1, haste, [&] {
        return [&](float) { return ++drawn, Drawn{Bitmap(2, 2), {}}; };
      });
      WaitForWorkers();
    }
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->scale, 1);
    EXPECT_EQ(drawn, 1);
  }
}
}
