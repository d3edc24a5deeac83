#include "engine/sound.hpp"

#include <gtest/gtest.h>

#include "engine/world.hpp"

namespace engine {
TEST(Sounds, LoopUntilTheirOwnerEnds) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  EXPECT_GT(Sound::Length("win"), 1);
  EXPECT_EQ(Sound::Length("no such clip"), 0);
  Sound::Play("no such clip");
  EXPECT_EQ(Sound::Playing(), 0);
  {
    const LoopedSound rewinding("rewind"), another("rewind");
    EXPECT_EQ(Sound::Playing(), 2);
  }
  EXPECT_EQ(Sound::Playing(), 0);
}

TEST(Sounds, RestWhileTheGameIsAway) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const LoopedSound wheel("wheel");
  TheWorld().SendPause(true);
  Sound::Play("win");
  EXPECT_EQ(Sound::Playing(), 1);  // the loop waits, nothing else is heard later
  { const LoopedSound another("rewind"); }
  EXPECT_EQ(Sound::Playing(), 1);
  TheWorld().SendPause(false);
  Sound::Play("win");
  EXPECT_EQ(Sound::Playing(), 2);
}

TEST(Sounds, AreSilentWithoutADevice) {
  setenv("SDL_AUDIODRIVER", "nowhere", 1);
  Sound::Play("win");
  const LoopedSound looped("win");
  Sound::SetVolume(.5f);
  EXPECT_EQ(Sound::Volume(), .5f);
  EXPECT_GT(Sound::Length("win"), 1);  // callbacks still know when it would end
}
}
