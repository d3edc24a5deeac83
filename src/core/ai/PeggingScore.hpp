#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// How good the rule-based player finds each card that the current seat may play.
class PeggingScore {
 public:
  PeggingScore(const GameBoard& board, int level);
  int Of(const PlayingCard& card) const;
  Ptr<PlayingCard> BestCard() const;  // any of the best; null when none may be played

 private:
  int Lead(const PlayingCard& card) const;
  int TrapAsSecondCard(int rank) const;
  int Pairs(int rank) const;
  bool MakesRun(int rank) const;
  int UnplayedOfRank(int rank) const;

  const GameBoard& board;
  const CardCollection& hand;
  const int level;
  const int cardsInPile;
  int last = 0, secondLast = 0, thirdLast = 0;  // ranks in the pile, 0 for none
};
}
