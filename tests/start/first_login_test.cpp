#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "engine/childrun.hpp"
#include "engine/robot.hpp"
#include "progression/LevelManager.hpp"
#include "services/social/local_social.hpp"
#include "start/StartOptions.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
// Somebody who begins on a new installation.
struct Newcomer {
  engine::Robot robot;
  void Begin(const std::string& folder, std::vector<std::string> more) {
    more.insert(more.end(), {"--data", folder});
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
struct FirstLogin : testing::Test, Newcomer {
  const TemporaryFolder folder;
  void Begin(const std::vector<std::string>& more) { Newcomer::Begin(folder.path, more); }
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
TEST_F(FirstLogin, AnAppleUserIsLinkedAndBegins) {
  Begin({"--login", "Ann", "--platform", "IPhonePlayer"});
  robot.Press("IosPanel/Apple");
  WaitForFirstGame();
  EXPECT_TRUE(AuthorizationManager::Instance().AccountInfo().LoginedToApple);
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

// One life of the game, which ends without a word to it.
static void Live(const std::string& folder, const std::string& login, const std::function<void(Newcomer&)>& live) {
  engine::ChildRun([&] {
    Newcomer player;
    player.Begin(folder, {"--login", login});
    live(player);
    if (testing::Test::HasFailure()) throw std::runtime_error(TheWaits());
    return "";
  }).Result();
}
TEST(FirstLoginInterrupted, ComesBackToItsScreenAndThenToTheFirstGame) {
  constexpr auto kFacebook = "AndroidPanel/Facebook";
  struct {
    const char *name, *login, *answer, *end;
    std::string next;
  } const cases[] = {
      {"before an answer", "Ann", nullptr, "PlayAsGuest", kFacebook},
      {"while the login is under way", "Ann", kFacebook, "ActivityOverlay", "PlayAsGuest"},
      {"after the login", "Ann", kFacebook, "FBLoginCompletionDialog", kFacebook},
      {"after a failure", "fail", kFacebook, "FBLoginErrorDialog", "PlayAsGuest"},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const TemporaryFolder folder;
    EXPECT_NO_THROW(Live(folder.path, one.login, [&](Newcomer& player) {
      if (one.answer) player.robot.Press(one.answer);
      RunInRealTime([&] { return player.robot.Find(one.end) != nullptr; });
    }));
    EXPECT_NO_THROW(Live(folder.path, "Ann", [&](Newcomer& player) {
      player.robot.Press(one.next);
      if (one.next == kFacebook) player.PressWhenThere("FBLoginCompletionDialog/Done");
      player.WaitForFirstGame();
    }));
  }
}
}
