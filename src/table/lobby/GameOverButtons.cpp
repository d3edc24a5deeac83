#include "table/lobby/GameOverButtons.hpp"

#include "ads/AdManager.hpp"
#include "ads/BonusRewardOffer.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "progression/StatisticsManager.hpp"
#include "table/lobby/PlayNowBtnController.hpp"
#include "table/tutorial/ABTestTutorialSuggestionPopup.hpp"

namespace cribbage {
REGISTER(EndGameBtnsShowController)
REGISTER(PlayAgainBtnController)

void EndGameBtnsShowController::Show(GameBoard& board) {
  mode = board.configuration.gameMode;
  const bool playsNow = PlayNowBtnController::PlayNowButtonsEnabledInLocation(PlayNowLocation::GameOver) &&
                        !dynamic_cast<FirstGameBoard*>(&board) && ABTestTutorialGameCount::IsTutorialGamesEnded() &&
                        !ABTestTutorialGameCount::IsLastTutorialGame();
  logicBtns->SetActive(playsNow);
  continueLabel->SetActive(!playsNow);
  _continueBtn->Owner().SetActive(!playsNow);
  _continueBtn->clicked = [this] { OnContinueBtnPress(); };
  if (auto* hurry = Owner().GetInParents<TimeLord>()) hurry->SetEnabled(!playsNow);
  ShowWayToLobby(playsNow);
}

void EndGameBtnsShowController::ShowWayToLobby(bool shown) {
  const auto layout = AbTestToLobbyButton().ToLobbyButtonMode;
  const auto& chosen = layout == AbTestToLobbyButton::FLOATING_TEXT_BUTTON ? logicBtnsFloatingTextLayout
                       : layout == AbTestToLobbyButton::X_BUTTON           ? logicBtnsXLayout
                                                                           : logicBtnsDefaultLayout;
  for (auto* way : {&logicBtnsDefaultLayout, &logicBtnsFloatingTextLayout, &logicBtnsXLayout}) {
    (*way)->Owner().SetActive(shown && *way == chosen);
    (*way)->clicked = [this] { OnContinueBtnPress(); };
  }
  constexpr float kBanner = 100;
  if (AdManager::CheckBannersActivated()) logicBtnsXLayout->Owner().place.pos.y += kBanner;
}

static void StartAnotherGame(GameMode mode) {
  BonusRewardOffer::CountFinishedGame();
  // A resumed game was chosen before others, such as one that was played online meanwhile.
  const auto* chosen = AppController::ActiveConfiguration();
  if (!chosen || chosen->gameMode != mode) AppController::SetConfiguration(GameConfiguration::DefaultForGameType(mode));
  const auto board = GameBoard::BoardWithConfiguration(*AppController::ActiveConfiguration());
  AnalyticsManager::Log_CreatedGame(*board);
  AppController::StartGame(board);
}

// Until a player has finished the games of the tutorial, one leads straight to the next.
void EndGameBtnsShowController::OnContinueBtnPress() {
  if (StatisticsManager::TotalGameCount() < ABTestTutorialGameCount::GetTutorGamesNumber())
    return StartAnotherGame(mode);
  if (auto* animator = Owner().GetInParents<Machine>()) animator->Set("Trig-Dismiss");
}

void PlayAgainBtnController::Show(GameBoard& board) {
  mode = board.configuration.gameMode;
  btn->clicked = [this] { WhenBtnClicked().Forget(); };
}
engine::Task<> PlayAgainBtnController::WhenBtnClicked() {
  if (co_await ABTestTutorialSuggestionPopup::ShowTutorialSuggestionPopupIfNeeded(
          PromptLocationsEnum::AfterGameSummary))
    co_return;
  AnalyticsManager::Log_PlayNowButtonPressed(location);
  LogInfo("[PlayAgainBtnController] StatisticsManager.CurrentLoseStreak:{}", StatisticsManager::CurrentLoseStreak());
  LogInfo("[PlayAgainBtnController] StatisticsManager.CurrentWinStreak:{}", StatisticsManager::CurrentWinStreak());
  StartAnotherGame(mode);
}
}
