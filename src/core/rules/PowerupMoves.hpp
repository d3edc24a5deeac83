#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// A strong hand for the one just dealt, with the starter that makes it strong.
class GoldenHandMove : public Move {
 public:
  explicit GoldenHandMove(int player = 0) : Move(MoveType::GoldenHand, player) {}
  void Fields(Archive& a) override;
  Ptr<CardCollection> returnedCards, newHand, newDeck;
  Ptr<PlayingCard> topCard;
  Ptr<CardCollection> prevHand;
};

// The same during the pegging, before a card is laid; the starter stays.
class GoldenHandPlayMove : public Move {
 public:
  explicit GoldenHandPlayMove(int player = 0) : Move(MoveType::GoldenHandPlay, player) {}
  void Fields(Archive& a) override;
  Ptr<CardCollection> newHand, newDeck, prevHand;
};

class UndoMove : public Move {
 public:
  explicit UndoMove(int player = 0) : Move(MoveType::Undo, player) {}
  void Fields(Archive& a) override { Move::Fields(a), a("moves", moves); }
  SmallList<Ptr<ScoredMove>> moves;  // taken back, the last one first
};

class DoubleMove : public ScoredMove {
 public:
  explicit DoubleMove(int player = 0) : ScoredMove(MoveType::Double, player) {}
};
}
