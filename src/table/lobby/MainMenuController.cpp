#include "table/lobby/MainMenuController.hpp"

#include "ads/AdManager.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/StartArguments.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "engine/time.hpp"
#include "progression/StatisticsManager.hpp"
#include "progression/UnlockGameModeManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/ui/LateThanksPopup.hpp"
#include "table/lobby/MainMenuCard.hpp"
#include "table/lobby/MainMenuPopupInitializer.hpp"
#include "table/sidebar/Sidebar.hpp"
#include "tournaments/ui/LeaderboardInfoDialog.hpp"
#include "tournaments/ui/UITournamentManager.hpp"
#include "ui/GameInProgressDialog.hpp"
#include "ui/MyExtensions.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
REGISTER(MainMenuController)
SCREEN(lobby, "nothing but the lobby") {}
SCREEN(table, "a game that begins; table:Muggins another one") {
  const auto mode = word.empty() ? GameMode::Classic : Parse<GameMode>(word);
  AppController::SetConfiguration(GameConfiguration(mode));
  AppController::StartGame(GameBoard::BoardWithConfiguration(GameConfiguration(mode)));
}

void MainMenuController::Created() {
  sharedController = this;
  engine::TheClock().SetScale(1);
}
void MainMenuController::FirstFrame() {
  menu->clicked = [] { PopupManager::ShowPopup(New<SidebarUiPopupController>()); };
  resume->clicked = [] { AppController::ResumeSavedGame(); };
  playersTable->Show(AppManager::InProgressSavedGame() ? "Waiting" : "Fresh");
  StartRoutine(Start());
}
void MainMenuController::Disabled() { PlayFabManager::ReloadInventory(); }

void MainMenuController::Destroyed() { UnlockGameModeManager::ClearGamemOdeCards(); }

engine::Routine MainMenuController::Start() {
  ObserveOffers();
  if (!AdManager::HasIncentivizedAd(RewardedAdLocation::OFFER_COINS))
    AdManager::LoadRewardedVideo(RewardedAdLocation::OFFER_COINS);
  CreateCards();
  NotificationManager::AddObserver(this, AppController::PlayerChangedNotification, &MainMenuController::DealAnew);
  NotificationManager::PostNotification(Notifications::MainMenuLoaded);
  MainMenuPopupInitializer();
  // The game he comes from is forgotten after this frame: until then the queue would rest.
  co_await engine::Until([] { return !PopupManager::IsAwayFromLobby(); });
  PopupManager::StartQueuePopup();
  co_await engine::Until([] { return !PopupManager::IsActive(); });
  ConsentServiceManager::ShowConsentFlowByPlace("StartLobby");
  ConsentServiceManager::PromptConsentFlowEvent();
  hasBeenDisplayed = true;
  NotificationManager::PostNotification(Notifications::CheckHint);
  NotificationManager::AddObserver(this, Notifications::TOURNAMENT_STATE_WAS_CHANGED, [] {
    if (LeaderboardInfoDialog::IsShown()) return;
    const auto popup = New<TournamentPopupManager>();
    popup->unasked = Purpose::News;
    PopupManager::ShowPopup(popup);
  });
  ClubSubscriptionManager::ActivateAfterFirstAd();
}

void MainMenuController::CreateCards() {
  int place = 0;
  for (const GameMode mode : GetGameModes()) {
    auto& card = engine::Make<MainMenuCard>(mainMenuCardPrefab.name, *cardContainer);
    card.gameMode = mode;
    DealIn(card.Owner(), place++);
    UnlockGameModeManager::SetToGameModeCard(card.gameMode, card);
  }
  LoadOfferCards();  // they stand in front, or the news do
  NotificationManager::PostNotification(Notifications::PromotionalSystemUpdated);
  scrollRect->SetPart({0, 0});
  AnalyticsManager::Log_NavigateToLobby();
}

void MainMenuController::DealAnew() {
  for (auto& card : cardContainer->Children()) card->Destroy();
  CreateCards();
  LateThanksPopup::SayInLobby();
}

std::vector<GameMode> MainMenuController::GetGameModes() {
  constexpr int kGamesBeforeFriends = 2;
  std::vector<GameMode> modes{GameMode::Classic};
  if (ABTestPrivateRoom::IsPrivateRoomEnabled() &&
      StatisticsManager::GetCompletedGameCount(GameMode::Classic) > kGamesBeforeFriends)
    modes.push_back(GameMode::Multiplayer);
  modes.insert(modes.end(), {GameMode::Muggins, GameMode::Shotgun});
  return modes;
}

bool MainMenuController::IsGameOver() {
  const GameBoard* saved = AppManager::SavedGame();
  return AppController::PreviousState() == ApplicationState::GameInProgress && saved && saved->IsGameOver();
}
bool MainMenuController::IsFirstTimeGameOver() {
  return IsGameOver() && dynamic_cast<FirstGameBoard*>(AppManager::SavedGame());
}

void MainMenuController::ResumeGame() { AppController::StartGame(AppManager::SavedGame()); }
void MainMenuController::SafeLoadNewGameWithGameType(GameMode gameMode, const StartHandler& handler) {
  if (sharedController) sharedController->LoadNewGame(gameMode, handler);
}

static void OpenConfiguration(const GameConfiguration& configuration, const MainMenuController::StartHandler& handler) {
  AppController::ShowConfiguration(configuration);
  EventExtensions::SafeInvoke(handler, true, &configuration);
}

void MainMenuController::LoadNewGame(GameMode gameMode, StartHandler handler) {
  SetButtonsInteractable(false);
  const auto configuration = GameConfiguration::DefaultForGameType(gameMode);
  if (!AppManager::InProgressSavedGame()) return OpenConfiguration(configuration, handler);
  GameInProgressDialog::Show([self = Ref(*this), configuration, handler](GameInProgressDialog::Result answer) {
    if (answer == GameInProgressDialog::Result::Start) return OpenConfiguration(configuration, handler);
    if (self) self->SetButtonsInteractable(true);
    EventExtensions::SafeInvoke(handler, false, nullptr);
  });
}

// All at once, and without forgetting which of them were off by themselves.
void MainMenuController::SetButtonsInteractable(bool interactable) {
  auto* group = Owner().Get<engine::Group>();
  if (!group) group = &Owner().Add<engine::Group>();
  group->interactable = interactable;
}
}
