#pragma once
#include "core/rules/Move.hpp"

namespace cribbage {
// A card laid in the pegging, or the starter turned.
class CardMove : public ScoredMove {
 public:
  explicit CardMove(MoveType type = MoveType::CardPlay, int player = 0, Ptr<PlayingCard> card = {})
      : ScoredMove(type, player), card(std::move(card)) {}
  void Fields(Archive& a) override { ScoredMove::Fields(a), a("card", card); }
  Ptr<PlayingCard> card;
};

class GoMove : public ScoredMove {
 public:
  explicit GoMove(int player = 0) : ScoredMove(MoveType::Go, player) {}
};

// The end of a pegging sequence: 31, a go or the last card.
class EndRoundMove : public ScoredMove {
 public:
  explicit EndRoundMove(int player = 0) : ScoredMove(MoveType::EndRound, player) {}
  void Fields(Archive& a) override { ScoredMove::Fields(a), a("Cards", Cards); }
  Ptr<CardCollection> Cards = CardCollection::Get();
};

class CutMove : public Move {
 public:
  explicit CutMove(int player = 0, int index = 0, Ptr<PlayingCard> card = {})
      : Move(MoveType::Cut, player), index(index), card(std::move(card)) {}
  void Fields(Archive& a) override { Move::Fields(a), a("index", index), a("card", card); }
  int index;
  Ptr<PlayingCard> card;
};

class DealMove : public Move {
 public:
  explicit DealMove(int seats = 0);
  void Fields(Archive& a) override;
  Ptr<CardCollection> Deck;  // what is left after the deal
  SmallList<Ptr<CardCollection>> DealtCards;
  Ptr<PlayingCard> CribCard;
};

class DiscardMove : public Move {
 public:
  explicit DiscardMove(int player = 0, Ptr<PlayingCard> first = {}, Ptr<PlayingCard> second = {})
      : Move(MoveType::Discard, player), firstCard(std::move(first)), secondCard(std::move(second)) {}
  void Fields(Archive& a) override { Move::Fields(a), a("firstCard", firstCard), a("secondCard", secondCard); }
  Ptr<PlayingCard> firstCard, secondCard;
};

// Online: a seat has finished the round.
class RoundCompleteMove : public Move {
 public:
  explicit RoundCompleteMove(int player = 0) : Move(MoveType::RoundComplete, player) {}
};

class ForfeitMove : public Move {
 public:
  explicit ForfeitMove(int player = 0) : Move(MoveType::Forfeit, player) {}
};
}
