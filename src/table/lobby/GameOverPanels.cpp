#include "table/lobby/GameOverPanels.hpp"

#include "ads/ABTestReturnToLobbyOfferFrequency.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "cloud/variables/ABTestTutorialSuggestionPopup.hpp"
#include "cloud/variables/Experiments.hpp"
#include "core/rules/CardSorter.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "core/rules/MugginsGameBoard.hpp"
#include "progression/StatisticsManager.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/lobby/PlayNowBtnController.hpp"
#include "table/look/CardPicture.hpp"

namespace cribbage {
REGISTER(GameOverResultPanel)
REGISTER(SkunkBonusPanel)
REGISTER(GameOverPanel)
REGISTER(MugginsGameOverPanel)
REGISTER(EndGameBtnsShowController)

void GameOverPart::FirstFrame() {
  const auto* step = Owner().GetInParents<GameOverAnimation>();
  if (step && step->gameBoard) Show(*step->gameBoard);
}

static const GameOverStatistics& EarnedIn(const GameBoard& board) {
  static const GameOverStatistics nothing;
  return board.Statistics() ? *board.Statistics() : nothing;
}
void GameOverResultPanel::Show(GameBoard& board) {
  const int me = board.MyPlayerId();
  xpLabel->text = FormatText("+{0} XP", {EarnedIn(board).xp});
  if (scoreLabel)
    scoreLabel->text =
        FormatText("{0} : {1}", {board.GetCurrentScoreForPlayer(me), board.GetCurrentScoreForPlayer(1 - me)});
}
void SkunkBonusPanel::Show(GameBoard& board) { xpLabel->text = FormatText("+{0} XP", {EarnedIn(board).skunkBonus}); }

void GameOverPanel::Show(GameBoard& board) {
  const auto me = size_t(board.MyPlayerId()), other = 1 - me;
  const auto show = [&](Label& mine, Label& theirs, const SeatNumbers& points) {
    mine.text = std::to_string(points.at(me));
    theirs.text = std::to_string(points.at(other));
  };
  show(*playerHandScoreLabel, *opponentHandScoreLabel, board.totalHandScores);
  show(*playerCribScoreLabel, *opponentCribScoreLabel, board.totalCribScores);
  show(*playerPlayScoreLabel, *opponentPlayScoreLabel, board.totalPlayScores);
  show(*playerTotalScoreLabel, *opponentTotalScoreLabel, board.currentScores);
  const bool hasBest = board.bestHand && board.bestHand->Count() > 0 && board.bestHandScore >= 0;
  bestHand->SetActive(hasBest);
  if (hasBest) ShowBestHand(board);
}

static void PutFace(const PlayingCard& card, Object& place) {
  auto& face = CardFactory::FaceForCard(card, place);
  face.Owner().place = {.low = {0, 0}, .high = {1, 1}};
}
void GameOverPanel::ShowBestHand(GameBoard& board) {
  CardSorter::SortingHand(*board.bestHand);
  for (size_t i = 0; i < cardFaces.size() && int(i) < board.bestHand->Count(); ++i)
    PutFace(*board.bestHand->Item(int(i)), *cardFaces[i]);
  if (board.bestHandTopCard) PutFace(*board.bestHandTopCard, *topCardFace);
  bestHandLabel->text = FormatText("{0} points", {board.bestHandScore});
  percentageLabel->text = FormatText("{0:F2}%", {StatisticsManager::PercentageForHandScore(board.bestHandScore)});
}

void MugginsGameOverPanel::Show(GameBoard& board) {
  GameOverPanel::Show(board);
  const auto* muggins = dynamic_cast<MugginsGameBoard*>(&board);
  for (size_t seat = 0; muggins && seat < possibleHandScoreLabels.size(); ++seat) {
    const auto sum = [seat](auto& counted, auto& missed) { return std::to_string(counted.at(seat) + missed.at(seat)); };
    possibleHandScoreLabels[seat]->text = sum(board.totalHandScores, muggins->totalMissedHandPoints);
    possibleCribScoreLabel.at(seat)->text = sum(board.totalCribScores, muggins->totalMissedCribPoints);
  }
}

void EndGameBtnsShowController::Show(GameBoard& board) {
  mode = board.configuration.gameMode;
  const bool playsNow = PlayNowBtnController::PlayNowButtonsEnabledInLocation(PlayNowLocation::GameOver) &&
                        !dynamic_cast<FirstGameBoard*>(&board) && ABTestTutorialGameCount::IsTutorialGamesEnded() &&
                        !ABTestTutorialGameCount::IsLastTutorialGame();
  logicBtns->SetActive(playsNow);
  _continueBtn->Owner().SetActive(!playsNow);
  _continueBtn->clicked = [this] { OnContinueBtnPress(); };
  toLobby->clicked = [this] { Leave(); };
  playAgain->clicked = [this] { PlayAgain().Forget(); };
}
void EndGameBtnsShowController::Leave() {
  if (auto* animator = Owner().GetInParents<Machine>()) animator->Set("Trig-Dismiss");
}

static void StartAnotherGame(GameMode mode) {
  NotificationManager::PostNotification(ABTestReturnToLobbyOfferFrequency::GameFinishEvent);
  if (!AppController::ActiveConfiguration())
    AppController::SetConfiguration(GameConfiguration::DefaultForGameType(mode));
  const auto board = GameBoard::BoardWithConfiguration(*AppController::ActiveConfiguration());
  AnalyticsManager::Log_CreatedGame(*board);
  AppController::StartGame(board);
}
void EndGameBtnsShowController::OnContinueBtnPress() {
  const bool practises = StatisticsManager::TotalGameCount() < ABTestTutorialGameCount::GetTutorGamesNumber();
  practises ? StartAnotherGame(mode) : Leave();
}
engine::Task<> EndGameBtnsShowController::PlayAgain() {
  const GameMode again = mode;
  if (co_await ABTestTutorialSuggestionPopup::ShowTutorialSuggestionPopupIfNeeded(
          PromptLocationsEnum::AfterGameSummary))
    co_return;
  AnalyticsManager::Log_PlayNowButtonPressed("GameOver");
  StartAnotherGame(again);
}
}
