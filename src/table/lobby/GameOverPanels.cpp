#include "table/lobby/GameOverPanels.hpp"

#include "app/NetCheckerManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "app/utils/TextFormat.hpp"
#include "cloud/variables/Experiments.hpp"
#include "core/rules/CardSorter.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "core/rules/MugginsGameBoard.hpp"
#include "progression/StatisticsManager.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/look/CardPicture.hpp"
#include "table/overlays/Indicators.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/LeaderboardGameOverAnimationPanel.hpp"
#include "tournaments/ui/UITournamentManager.hpp"

namespace cribbage {
REGISTER(GameOverResultPanel)
REGISTER(SkunkBonusPanel)
REGISTER(GameOverPanel)
REGISTER(MugginsGameOverPanel)
REGISTER(LevelUpAnimation)
REGISTER(UnlockedReward)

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
  const auto& earned = EarnedIn(board);
  xpLabel->text = earned.xp > 0 ? FormatText("+{0} XP", {earned.xp}) : "";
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
  playerCribScoreLabel->Owner().Parent()->SetActive(board.configuration.gameMode != GameMode::Shotgun);
  show(*playerPlayScoreLabel, *opponentPlayScoreLabel, board.totalPlayScores);
  show(*playerTotalScoreLabel, *opponentTotalScoreLabel, board.currentScores);
  ShowHeadStart(board);
  const bool hasBest = board.bestHand && board.bestHand->Count() > 0 && board.bestHandScore >= 0;
  bestHand->SetActive(hasBest);
  if (hasBest) ShowBestHand(board);
  ShowTournament(board);
  ShowPegs(enemyPegs, false);
  ShowPegs(playerPegs, true);
}

// Both begin alike, and only the winner's points may go past the last hole.
void GameOverPanel::ShowHeadStart(const GameBoard& board) {
  if (!start) return;
  const auto last = size_t(std::ranges::min_element(board.currentScores) - board.currentScores.begin());
  const int points = board.currentScores[last] - board.totalHandScores.at(last) - board.totalCribScores.at(last) -
                     board.totalPlayScores.at(last);
  start->SetActive(points > 0);
  for (const char* side : {"Me", "They"}) start->Find(side)->Get<Label>()->text = std::to_string(points);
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
  const bool manual = board.configuration.countCards;
  manualCountPointsLabel->Owner().SetActive(manual);
  autoCountPointsLabel->Owner().SetActive(!manual);
  (manual ? manualCountPointsLabel : autoCountPointsLabel)->text = std::to_string(board.bestHandScore);
  percentageLabel->text = FormatText("{0:F2}%", {StatisticsManager::PercentageForHandScore(board.bestHandScore)});
}

void GameOverPanel::ShowTournament(GameBoard& board) {
  using Tournament = TournamentManager;
  const auto log = [](const std::string& line) { TournamentLogCommand::Instance().AddLog(line); };
  const bool enabled = UITournamentManager::TurnamentEnabled(), joined = Tournament::IsJoinedToTournament();
  log(fmt::format("Try Show Animation TournamentEnabled + {}   PlayerIsJoined   {}", enabled, joined));
  if (!enabled || !joined || dynamic_cast<FirstGameBoard*>(&board)) return;
  const bool online = NetCheckerManager::InternetConnectonIsAvalible();
  log(fmt::format("Inet Connection Is Avalible State {}", online));
  if (!online) return;
  const int added = Tournament::LastAddedScoreInTournmanet();
  log(fmt::format("Score for Animation = {} Player Is Win  = {}", added, board.iWon()));
  const bool isOpen = Tournament::IsTurnamentRunned();  // he may still wait for his place in the last one
  if (board.iWon() && added != 0 && isOpen) LeaderboardGameOverAnimationPanel::ShowLeaderboardAnimation(board, Owner());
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

void UnlockedReward::SetUnlockId(std::string_view unlockId) {
  const bool isMuggins = unlockId == "locked.muggins";
  mugginsAward->SetActive(isMuggins);
  shotgunAward->SetActive(!isMuggins);
}
}
