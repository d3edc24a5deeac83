#include "table/online/MoveOwed.hpp"

namespace cribbage {
static bool HasCut(const GameBoard& board, int seat) {
  return std::ranges::any_of(board.initialCutMoves, [&](auto& cut) { return cut->player == seat; });
}

bool IsMoveOwed(const GameBoard& board, MoveType type, int seat, int masterSeat) {
  if (board.IsGameOver()) return false;
  if (type == MoveType::Forfeit) return true;
  switch (board.stage) {
    case GameStage::Initial: return type == MoveType::Cut && !HasCut(board, seat);
    case GameStage::CardDeal: return type == MoveType::Deal && seat == masterSeat;
    case GameStage::Discard: return type == MoveType::Discard && board.GetHand(seat)->Count() > 4;
    case GameStage::CutDeck: return type == MoveType::CutDeck && seat == masterSeat;
    case GameStage::PlayCards: return type == MoveType::CardPlay && board.currentPlayer == seat;
    case GameStage::NoMoves: return (type == MoveType::Go || type == MoveType::EndRound) && board.currentPlayer == seat;
    case GameStage::CountDone: return type == MoveType::RoundComplete && !board.IsNetworkRoundCompleteForPlayer(seat);
    default: return false;
  }
}
bool IsAnyMoveOwed(const GameBoard& board, int seat, int masterSeat) {
  using enum MoveType;
  return std::ranges::any_of(std::array{Cut, Deal, Discard, CutDeck, CardPlay, Go, RoundComplete},
                             [&](MoveType type) { return IsMoveOwed(board, type, seat, masterSeat); });
}
bool IsDecision(MoveType type) {
  using enum MoveType;
  return type == Cut || type == Discard || type == CardPlay || type == RoundComplete || type == Forfeit;
}
}
