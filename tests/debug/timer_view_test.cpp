#include "app/TestFlightUtility.hpp"
#include "table/online/MultiplayerMoveTimerController.hpp"
#include "tests/debug/Page.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
TEST(TimerView, FollowsTheTimerOfItsPlayer) {
  TestFlightUtility::SetIsTestFlightBuildOverride(true);
  engine::TheClock().Set(engine::Utc(std::chrono::hours(24 * 365)));
  auto& timers = engine::TheWorld().Add("Online").Add<MultiplayerMoveTimerController>();
  const Page page("TimerDebugViewController");
  const auto text = [&] { return page.Text("DebugText"); };
  const auto running = [](double seconds, int player) { return MoveTimerState::CreateTimer(true, seconds, player); };
  timers.OnTimerStarted(running(15, 0));
  RunFor(1);
  EXPECT_TRUE(text().starts_with("Player: 0\nActive: True\nVisible: True\nTime: 00:00:01.")) << text();
  timers.OnTimerFired(running(15, 1));
  timers.OnTimerStarted(running(99, 1));
  RunFor(1);
  EXPECT_TRUE(text().find("/00:00:15.000 [-00:00:1") != std::string::npos) << text();
  timers.OnTimerFired(running(15, MoveTimerState::BothPlayers));
  RunFor(1);
  EXPECT_EQ(text(), "Timer fired!");
  timers.OnTimerReset(running(15, 0));
  EXPECT_EQ(text(), "Timer reset...");
}
TEST(TimerView, IsNotThereForPlayers) {
  const Page page("TimerDebugViewController");
  EXPECT_THROW(page.Find("DebugText"), std::exception);
}
}
