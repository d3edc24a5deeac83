#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "engine/robot.hpp"
#include "engine/widgets.hpp"
#include "goals/ChallengeManager.hpp"
#include "services/backend/backend.hpp"
#include "services/backend/identities.hpp"
#include "start/StartOptions.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
// A guest who has come to the lobby, on a new installation.
struct ChangedPlayer : testing::Test {
  const TemporaryFolder folder;
  engine::Robot robot;
  void Begin(std::vector<std::string> more) {
    more.insert(more.end(), {"--data", folder.path});
    StartOptions(more).Apply();
    engine::TheWorld().Load("Loading").Forget();
    const auto isInLobby = [&] { return MainMenuController::hasBeenDisplayed && robot.CanReach("Rail/Menu"); };
    while (!isInLobby() && !HasFailure())
      RunInRealTime([&] {
        for (auto* button : {"PlayAsGuest", "MenuButton", "Entries/MainMenu", "FTUEQuestion/OptOutButton",
                             "ChallengesDialog/CloseButton"})
          if (robot.CanReach(button)) return robot.Press(button), true;
        return isInLobby();
      });
  }
  void PressWhenThere(const char* button) {
    RunInRealTime([&] { return robot.CanReach(button); });
    robot.Press(button);
  }
  // As if it had been given to another player, who begins.
  static void TakeDeviceAway() {
    services::LocalBackend().Administer(
        [](services::Ledger& ledger) { ledger.database.Run("DELETE FROM identities"); });
    std::optional<bool> done;
    AuthorizationManager::Instance().ReconnectionWithCurrentCustomID([&](auto& result) { done = result.IsSuccess(); });
    RunInRealTime([&] { return done.has_value(); });
  }
  static std::string LeagueOfChallenge() {
    const auto challenge = ChallengeManager::ActiveChallenge();
    for (auto& [league, group] : *PlayFabManager::TitleData().challenges)
      for (auto* list : {&group.standard, &group.random})
        for (auto& one : *list)
          if (challenge && challenge->challengeId.starts_with(one.id)) return std::string(Name(league));
    return "none";
  }
  std::string Text(const char* label) const {
    const auto* found = robot.Find(label);
    return found ? found->Get<engine::Label>()->text : "not there";
  }
};

TEST_F(ChangedPlayer, TheLobbyShowsWhoeverHasLoggedIn) {
  Begin({"--login", "Cleo"});
  EXPECT_EQ(Text("Rail/Profile/LevelText"), "1");
  robot.Press("Rail/Menu");
  PressWhenThere("Entries/Facebook");
  PressWhenThere("FBLoginCompletionDialog/Done");
  robot.WaitFor("Entries/DeleteAccount");
  EXPECT_FALSE(robot.Find("Entries/Facebook"));
  EXPECT_EQ(Text("Entries/PlayerId"), PlayFabManager::PlayFabId());
  EXPECT_EQ(Text("Rail/Profile/LevelText"), "14");
  EXPECT_EQ(Text("Rail/Coins/CurrencyLabel"), "4,700");
  EXPECT_EQ(LeagueOfChallenge(), "Gold");

  TakeDeviceAway();
  EXPECT_EQ(Text("Rail/Profile/LevelText"), "1");
  EXPECT_EQ(Text("Rail/Coins/CurrencyLabel"), "150");
  EXPECT_EQ(LeagueOfChallenge(), "Coal");
}
}
