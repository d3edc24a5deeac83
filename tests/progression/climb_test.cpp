#include "app/AppController.hpp"
#include "app/ComponentManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/childrun.hpp"
#include "engine/preferences.hpp"
#include "engine/robot.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/PerkManager.hpp"
#include "services/backend/account.hpp"
#include "tests/backend/account.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
namespace {
constexpr int kCoins = 10000;
constexpr auto kGoal = LeagueType::PlutoniumIII;

void Administer(const std::function<void(services::Account)>& change) {
  services::LocalBackend().Administer(
      [&](services::Ledger& ledger) { change(services::Account(ledger, PlayFabManager::PlayFabId())); });
}

// The game as it is started anew, with what an earlier visit left in its folder.
struct Visit {
  engine::Robot robot;
  explicit Visit(const std::filesystem::path& folder) {
    Log::SetListener([](LogKind, const std::string&) {});
    engine::Preferences::Open(folder / "preferences.db");
    services::OpenLocalBackend(folder);
    (new PlayFabManager)->Initialize().Forget();
    (new StorageManager)->Initialize().Forget();
    (new LeagueManager)->Initialize().Forget();
    (new PerkManager)->Initialize().Forget();
    SceneObjectCreator::AddComponentToNewSceneObject<ComponentManager>().Initialize();
    (new AppController)->Initialize().Forget();
    (new PopupManager)->Initialize().Forget();
    LogIn();
  }
  ~Visit() { engine::Preferences::Close(); }
  void Sync() {
    bool done = false;
    PlayFabManager::UpdateUserData([&] { done = true; });
    robot.WaitUntil([&] { return done; });
  }
  void Climb() {
    AppController::ShowConfiguration(GameConfiguration(GameMode::Classic));
    robot.WaitUntil([this] {
      for (auto* button : {"ErrorDialog/Close", "PurchaseConfirmationDialog/Confirm", "LeagueRankUp/Choose",
                           "Unlock_NewDifficulty/Done", "LeagueNext/Buy"})
        if (robot.CanReach(button)) {
          robot.Press(button);
          break;
        }
      return LeagueManager::CurrentLeague() == kGoal;
    });
    Sync();
  }
};
}

// Three leagues bought medal by medal, two of them with a perk. Whenever the game is killed, the next start goes on.
TEST(Climb, LosesNeitherMedalsNorCoinsWheneverTheGameIsKilled) {
  const auto visit = [](const std::filesystem::path& folder, double lives) {
    return engine::ChildRun([&] {
             Visit game(folder);
             if (!engine::Preferences::Has("begun")) {
               Administer([](services::Account player) {
                 player.SetValue("leagueType", "Diamond");
                 player.SetValue("leagueMedals", "0");
                 player.Change("CN", kCoins - player.Balance("CN"));
               });
               game.Sync();
               engine::Preferences::Set("begun", 1);
               engine::Preferences::Save();
             }
             if (lives > 0) AppController::RunAfterDelay(lives, [] { std::_Exit(1); });
             game.Climb();
             std::string found;
             Administer([&](services::Account player) {
               found = fmt::format("{} {} {}", player.Value("leagueType").value_or(""),
                                   player.NumberValue("leagueMedals"), player.Balance("CN"));
             });
             return found;
           })
        .Result();
  };
  // What the medals cost, and what a coin perk may have brought on top.
  const auto expect = [](const std::string& found, double lives) {
    std::istringstream words(found);
    std::string league;
    int medals = -1, coins = -1;
    words >> league >> medals >> coins;
    EXPECT_EQ(league, Name(kGoal)) << "killed after " << lives;
    EXPECT_EQ(medals, 0) << "killed after " << lives;
    const int perks = coins - (kCoins - 5 * 50 - 5 * 60 - 5 * 70);
    EXPECT_TRUE(perks >= 0 && perks <= 150 && perks % 50 == 0) << coins << " coins, killed after " << lives;
  };
  const base::TemporaryFolder quiet;
  expect(visit(quiet.path, 0), 0);
  int killed = 0;
  for (double lives = .5; lives < 20; lives += .7) {
    const base::TemporaryFolder folder;
    try {
      expect(visit(folder.path, lives), lives);  // it was quicker
      break;
    } catch (const std::exception&) {
      ++killed;
      expect(visit(folder.path, 0), lives);
    }
  }
  EXPECT_GT(killed, 8);
}
}
