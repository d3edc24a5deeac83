#include <array>

#include "core/rules/CountingUtilities.hpp"
#include "core/rules/GameBoard.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
static std::string CountText(int points, bool isCrib) {
  const char* unit = points == 1 ? " Point" : isCrib ? " Points" : "  Points";
  return fmt::format("{}{} for the {}. Tap to continue.", points, unit, isCrib ? "crib" : "hand");
}
static Reason CountReason(int points, bool isCrib) {
  static const auto texts = [] {
    std::array<std::string, 60> all;
    for (int i = 0; i < 60; ++i) all[static_cast<size_t>(i)] = CountText(i / 2, i % 2);
    return all;
  }();
  if (points < 0 || points >= 30) return CountText(points, isCrib);
  return Reason::Lasting(texts[static_cast<size_t>(points * 2 + isCrib)]);
}

Ptr<CountMove> GameBoard::CountCards(int seat, bool addPoints) {
  const bool isCrib = stage != GameStage::CountCards;
  auto move = New<CountMove>(isCrib ? cribPlayer : seat);
  move->isCrib = isCrib;
  const bool isDealer = move->player == cribPlayer;
  if (isCrib)
    CountingUtilities::CountCrib(move.get(), *cribCards, topCard, isDealer);
  else
    CountingUtilities::CountHand(move.get(), *GetHand(seat), topCard, isDealer);
  if (IsComputerTurn()) move->points -= CountMistakes(seat);
  move->reason = CountReason(move->points, isCrib);
  if (addPoints) AddPoints(*move);
  return move;
}

void GameBoard::ApplyCountMove(CountMove& move) {
  countMoves.push_back(&move);
  if (!move.Autocount) CheckEnteredCount(move);
  KeepBestHand(move);
  countMove = &move;
  move.previousStage = stage;
  AddPoints(move);
  CountMoveComplete(move);
}

void GameBoard::CheckEnteredCount(CountMove& move) {
  const int truth = move.isCrib ? CountingUtilities::CountCrib(nullptr, *cribCards, topCard, true)
                                : CountingUtilities::CountHand(nullptr, *GetHand(move.player), topCard, false);
  if (move.points == truth) return;
  move.PointAdjustment = move.points - truth;
  if (move.points < truth) return;
  move.points = std::max(truth - 2, 0);
  move.Penalty = truth < 2 ? 2 - truth : 2;
}

void GameBoard::KeepBestHand(CountMove& move) {
  if (configuration.type != GameType::Single || move.isCrib || TypeForPlayer(move.player) != PlayerType::User) return;
  if (move.points <= bestHandScore) return;
  bestHandScore = move.points;
  bestHand->Clear();
  bestHand->Add(*GetHand(move.player));
  bestHandTopCard = topCard;
  Services().BestHandCounted(move);
}

void GameBoard::CountMoveComplete(CountMove&) {
  if (stage == GameStage::CountCrib) {
    UpdateStage(GameStage::CountDone);
    moveToNextPlayer();
  } else if (currentPlayer == cribPlayer) {
    UpdateStage(GameStage::CountCrib);
  } else {
    moveToNextPlayer();
  }
}

void GameBoard::ClearCountMove() {
  countMove = {};
  cribPlayer = nextCribPlayer();
  UpdateStage(GameStage::CardDeal);
}
}
