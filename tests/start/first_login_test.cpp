#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "engine/robot.hpp"
#include "progression/LevelManager.hpp"
#include "services/social/local_social.hpp"
#include "start/StartOptions.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
// A new installation, up to its first screen.
struct FirstLogin : testing::Test {
  const TemporaryFolder folder;
  engine::Robot robot;
  void Begin(std::vector<std::string> more) {
    more.insert(more.end(), {"--data", folder.path});
    StartOptions(more).Apply();
    engine::TheWorld().Load("Loading").Forget();
    RunInRealTime([&] { return robot.CanReach("PlayAsGuest"); });
  }
  void PressWhenThere(const char* button) {
    RunInRealTime([&] { return robot.CanReach(button); });
    robot.Press(button);
  }
  static void WaitForFirstGame() {
    RunInRealTime([] { return AppController::IsActiveGameFirst(); });
    EXPECT_FALSE(LocalUserSettings::FTUEFacebookLoginDisplayed());
  }
};

TEST_F(FirstLogin, ANewAccountIsLinkedAndRewardedAndBeginsWithTheFirstGame) {
  Begin({"--login", "Ann"});
  robot.Press("AndroidPanel/Facebook");
  PressWhenThere("FBLoginCompletionDialog/Done");
  WaitForFirstGame();
  EXPECT_TRUE(AuthorizationManager::Instance().AccountInfo().LoginedToFacebook);
  EXPECT_EQ(PlayFabManager::CoinBalance(), 650);
}
TEST_F(FirstLogin, AReturningPlayerComesToTheLobby) {
  Begin({"--login", "Cleo"});
  robot.Press("AndroidPanel/Facebook");
  PressWhenThere("FBLoginCompletionDialog/Done");
  RunInRealTime([] { return AppController::State() == ApplicationState::MainMenu; });
  EXPECT_EQ(LevelManager::level(), 14);
}
TEST_F(FirstLogin, WhoCancelsGoesOnAsAGuest) {
  Begin({"--login", "cancel"});
  robot.Press("AndroidPanel/Facebook");
  WaitForFirstGame();
}
TEST_F(FirstLogin, AFailureLeavesTheChoice) {
  Begin({"--login", "fail", "--platform", "IPhonePlayer"});
  for (const char* way : {"IosPanel/Facebook", "IosPanel/Apple"}) {
    PressWhenThere(way);
    PressWhenThere("FBLoginErrorDialog/Done");
    robot.WaitGone("FBLoginErrorDialog");
  }
  EXPECT_TRUE(LocalUserSettings::FTUEFacebookLoginDisplayed()) << "closed now, the next start comes back here";
  PressWhenThere("PlayAsGuest");
  WaitForFirstGame();
}
}
