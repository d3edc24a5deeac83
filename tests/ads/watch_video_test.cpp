#include "ads/WatchVideo.hpp"

#include <gtest/gtest.h>

#include "engine/robot.hpp"

using namespace cribbage;

namespace {
struct Network : RewardedVideos {
  bool isReady = true;
  std::function<void(bool watched, int count)> answer;
  bool IsReady(RewardedAdLocation) override { return isReady; }
  void Load(RewardedAdLocation) override {}
  void Show(RewardedAdLocation, std::function<void(bool, int)> handler) override { answer = std::move(handler); }
};
struct Screen : engine::Living {
  int watched = 0, closed = 0;
};

class WatchingVideos : public testing::Test {
 protected:
  WatchingVideos() { AdManager::videos = &network; }
  ~WatchingVideos() override { AdManager::videos = nullptr; }
  void Watch() {
    WatchVideo(RewardedAdLocation::OFFER_COINS,
               {.earned = [this] { ++earned; },
                .shown = OnlyWhile(*screen, [&](bool watched) { ++(watched ? screen->watched : screen->closed); })});
  }
  Network network;
  std::unique_ptr<Screen> screen = std::make_unique<Screen>();
  int earned = 0;
};
}

TEST_F(WatchingVideos, PayOnceAndTellTheScreen) {
  Watch();
  network.answer(true, 1);
  network.answer(true, 1);
  EXPECT_EQ(earned, 1);
  EXPECT_EQ(screen->watched, 1);
  Watch();
  network.answer(false, 1);
  EXPECT_EQ(earned, 1);
  EXPECT_EQ(screen->closed, 1);
}
TEST_F(WatchingVideos, PayWhenTheScreenHasGone) {
  Watch();
  screen.reset();
  network.answer(true, 1);
  EXPECT_EQ(earned, 1);
}
TEST_F(WatchingVideos, WaitForOneAndLeaveTheRestToThePlayer) {
  engine::Robot robot;
  network.isReady = false;
  Watch();
  robot.WaitFor("AdUnavailable/TryAgain");
  network.isReady = true;
  robot.Press("AdUnavailable/TryAgain");
  robot.WaitUntil([&] { return bool(network.answer); });
  network.isReady = false;
  Watch();
  robot.WaitFor("AdUnavailable/Close");
  robot.Press("AdUnavailable/Close");
  robot.WaitUntil([&] { return screen->closed == 1; });
  EXPECT_EQ(earned, 0);
}
