#include "ads/WatchVideo.hpp"

#include <gtest/gtest.h>

#include "engine/robot.hpp"
#include "tests/ads/videos.hpp"

using namespace cribbage;

namespace {
struct Screen : engine::Living {
  int watched = 0, closed = 0;
};

class WatchingVideos : public testing::Test {
 protected:
  void Watch() {
    WatchVideo(RewardedAdLocation::OFFER_COINS,
               {.earned = [this] { ++earned; },
                .shown = OnlyWhile(*screen, [&](bool watched) { ++(watched ? screen->watched : screen->closed); })});
  }
  TestVideos network;
  std::unique_ptr<Screen> screen = std::make_unique<Screen>();
  int earned = 0;
};
}

TEST_F(WatchingVideos, PayOnceAndTellTheScreen) {
  Watch();
  network.End(true);
  network.End(true);
  EXPECT_EQ(earned, 1);
  EXPECT_EQ(screen->watched, 1);
  Watch();
  network.End(false);
  EXPECT_EQ(earned, 1);
  EXPECT_EQ(screen->closed, 1);
}
TEST_F(WatchingVideos, PayWhenTheScreenHasGone) {
  Watch();
  screen.reset();
  network.End(true);
  EXPECT_EQ(earned, 1);
}
TEST_F(WatchingVideos, WaitForOneAndLeaveTheRestToThePlayer) {
  engine::Robot robot;
  network.ready = false;
  Watch();
  robot.WaitFor("AdUnavailable/TryAgain");
  network.ready = true;
  robot.Press("AdUnavailable/TryAgain");
  robot.WaitUntil([&] { return network.shown == 1; });
  network.ready = false;
  Watch();
  robot.WaitFor("AdUnavailable/Close");
  robot.Press("AdUnavailable/Close");
  robot.WaitUntil([&] { return screen->closed == 1; });
  EXPECT_EQ(earned, 0);
}
