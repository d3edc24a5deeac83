#include <gtest/gtest.h>

#include "base/log.hpp"
#include "engine/template.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "table/effects/RewindEffectManager.hpp"

using namespace cribbage;
using namespace engine;

TEST(Rewind, BendsThePictureUntilItEnds) {
  Window window({.width = 320, .height = 216, .hidden = true, .driver = "software"});
  Open("SampleTable");
  for (int i = 0; i < 5; ++i) TheWorld().Step(.1), window.Draw();  // until letters are drawn in their final size
  const auto pixels = [&] {
    TheWorld().Step(.1);
    return window.Capture().pixels;
  };
  const auto straight = pixels();
  auto& manager = Make<RewindEffectManager>("RewindEffect", TheWorld().Add("scene"));
  EXPECT_TRUE(pixels() == straight);
  RewindEffectManager::StartRewind();
  EXPECT_FALSE(pixels() == straight);
  RewindEffectManager::EndRewind();
  EXPECT_TRUE(pixels() == straight);

  // A second one leaves; the first still answers.
  Ref<Object> second = &Make("RewindEffect", TheWorld().Add("scene"));
  EXPECT_FALSE(second);
  RewindEffectManager::StartRewind();
  EXPECT_FALSE(pixels() == straight);
  manager.Owner().Destroy();
  EXPECT_TRUE(pixels() == straight);
}
