#include "table/lobby/ConfigurationController.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NetCheckerManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/PlayFabManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/tween.hpp"
#include "progression/StatisticsManager.hpp"
#include "progression/ui/DifficultyUnlockedDialog.hpp"
#include "progression/ui/LeagueRankUp.hpp"
#include "table/lobby/MainMenuCard.hpp"
#include "ui/MyExtensions.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
REGISTER(ConfigurationController)
REGISTER(MainMenuButton)

void ConfigurationController::Created() {
  if (const auto* active = AppController::ActiveConfiguration()) Configuration = *active;
  hasPurchase = false;
}

void ConfigurationController::FirstFrame() {
  if (AppManager::SavedGame()) {
    if (AppManager::InProgressSavedGame()) AnalyticsManager::Log_Game_Abandoned("New Game");
    AppManager::ClearSavedGame();
  }
  NotificationManager::PostNotification(Notifications::NewGameCreatedNotification);
  SetUpCounting();
  NotificationManager::AddObserver(this, Notifications::LeagueUpReady, &ConfigurationController::OnLeagueUpReady);
  NotificationManager::AddObserver(this, AppController::PlayerChangedNotification, &ConfigurationController::DealCards);
  DealCards();
}
void ConfigurationController::DealCards() {
  for (auto& former : std::exchange(cards, {}))
    if (former) former->Owner().Destroy();
  for (int difficulty = 1; difficulty <= LeagueManager::LeagueCount(); ++difficulty) {
    auto& card = engine::Make<DifficultyCard>(difficultyCardPrefab.name, *difficultyCards);
    card.difficulty = difficulty;
    DealIn(card.Owner(), std::max(0, difficulty - LeagueManager::CurrentDifficulty() + 2));
    cards.push_back(card);
  }
  StartRoutine(CenterAfterLayout());
}
engine::Routine ConfigurationController::CenterAfterLayout() {
  co_await engine::NextFrame();
  CenterOnActiveCard(false);
  if (LeagueManager::ReadyToLevelUp()) OnLeagueUpReady();  // the game was closed between the medals and the promotion
}

// On means that the game counts. In muggins everybody counts for themselves.
void ConfigurationController::SetUpCounting() {
  if (Configuration.gameMode == GameMode::Muggins) return cardCountToggle->Owner().SetActive(false);
  cardCountToggle->Set(!Configuration.countCards);
  cardCountToggle->changed = [this](bool automatic) { Configuration.countCards = !automatic; };
}

void ConfigurationController::SelectDifficultyLevel(int level) {
  Configuration.difficulty = level;
  Configuration.SaveDefaults();
  AnalyticsManager::Log_Tutorial_StartedNewGame(Configuration);
  StartGame(Configuration);
}
void ConfigurationController::StartGame(const GameConfiguration& configuration) {
  const auto board = GameBoard::BoardWithConfiguration(configuration);
  if (!board) return;
  AppController::SetConfiguration(configuration);  // "Play again" starts from it
  AnalyticsManager::Log_CreatedGame(*board);
  board->properties.isFirstGame = StatisticsManager::GetCompletedGameCount(configuration.gameMode) == 0;
  AppController::StartGame(board);
}

void ConfigurationController::OnLeagueUpReady() {
  PromoteLeague([self = Ref(*this), delay = difficultyUnlockedDelay] {
    if (!self) return;  // left before the promotion
    AppController::RunAfterDelay(delay, [self] {
      DifficultyUnlockedDialog::Show(LeagueManager::CurrentLeague(), [self](bool) {
        if (!self) return;
        NotificationManager::PostNotification(self.Get(), LeagueUpdatedNotification);
        self->CenterOnActiveCard(true);
      });
    });
  });
}

void ConfigurationController::CenterOnActiveCard(bool animate) {
  const auto active = std::find_if(cards.rbegin(), cards.rend(), [](auto& card) {
    return card && card->CurrentState() == DifficultyCard::State::Active;
  });
  if (active == cards.rend()) return;
  engine::LayoutNow(scrollRect->Owner());
  const float before = scrollRect->Part().x;
  GameExtensions::MyExtensions::CenterOnChild(*scrollRect, (*active)->Owner());
  if (!animate) return;
  const float target = scrollRect->Part().x;
  scrollRect->SetPart({before, 0});
  engine::Animate(*scrollRect, recenterAnimationDuration, [scroll = scrollRect, before, target](float t) {
    scroll->SetPart({before + (target - before) * t, 0});
  }).Eased(engine::Ease::Linear);
}

void MainMenuButton::FirstFrame() {
  Owner().Get<Tap>()->clicked = [this] {
    if (LeagueManager::isMedalGranting) return;
    Owner().Get<Tap>()->interactable = false;
    Leave();
  };
}
void MainMenuButton::Leave() {
  if (!ConfigurationController::hasPurchase) return AppController::ShowMainMenu();
  const auto overlay = ActivityOverlay::Show();
  NetCheckerManager::CheckNetUpdateWithCallback([overlay](bool online) {
    if (overlay) overlay->Dismiss();
    if (!online) return AppController::ShowMainMenu();
    PlayFabManager::ReloadInventory([](auto*, auto&) { AppController::ShowMainMenu(); });
  });
}
}
