#include "goals/ui/ChallengesDialog.hpp"
#include "tests/start/Newcomer.hpp"

namespace cribbage {
struct PlayOn : NewInstallation {};

TEST_F(PlayOn, FromTheTasksBeginsOneGameHoweverOftenItIsTapped) {
  constexpr auto kPlayOn = "ChallengesDialog/PlayOn";
  Begin({});
  GoToLobby();
  PressWhenThere("Places/Challenges");
  PressWhenThere(kPlayOn);
  if (robot.CanReach(kPlayOn)) robot.Press(kPlayOn);
  robot.Back();
  RunInRealTime([&] { return AppController::State() == ApplicationState::GameInProgress; });
  robot.Wait(2);
  EXPECT_EQ(engine::TheWorld().ActiveScene(), "GameClassic");
  EXPECT_FALSE(engine::TheWorld().FindFirst<ChallengesDialog>());
}
}
