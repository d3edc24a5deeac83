#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
inline Ptr<CardCollection> Cards(const char* codes) {
  auto cards = CardCollection::Get();
  if (*codes) cards->AddPlayingCardsFromString(codes);
  return cards;
}
inline Ptr<GameBoard> NewBoard(GameMode mode = GameMode::Classic) {
  return GameBoard::BoardWithConfiguration(GameConfiguration(mode));
}
// Seat 1 has dealt, the starter is turned, and seat 0 is to lay the first card.
inline Ptr<GameBoard> BoardInPlay(const char* hand0, const char* hand1, const char* starter = "KC",
                                  GameMode mode = GameMode::Classic) {
  auto board = NewBoard(mode);
  board->playerHands = {Cards(hand0), Cards(hand1)};
  board->cribPlayer = 1, board->currentPlayer = 0, board->currentRound = 1;
  board->topCard = PlayingCard::Create(starter);
  board->stage = GameStage::PlayCards;
  return board;
}
inline Ptr<CardMove> Lay(GameBoard& board, const char* code) {
  auto move = board.GetMoveForCard(board.GetHand(board.currentPlayer)->GetCard(code));
  board.ApplyMove(move);
  return move;
}
inline Ptr<ScoredMove> EndSequence(GameBoard& board) {
  auto move = board.GetCardPlayEndMove();
  board.ApplyMove(move);
  return move;
}
}
