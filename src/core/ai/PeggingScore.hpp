#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// How good the rule-based player finds each card that the current seat may play.
class PeggingScore {
 public:
  PeggingScore(const GameBoard& board, int level)
      : board(board), pile(*board.discardPile), hand(*board.GetHand(board.currentPlayer)), level(level) {}
  int Of(const PlayingCard& card) const;
  Ptr<PlayingCard> BestCard() const;  // any of the best; null when none may be played

 private:
  int Lead(const PlayingCard& card) const;
  int TrapAsSecondCard(int rank) const;
  int Pairs(int rank) const;
  bool MakesRun(int rank) const;
  int UnplayedOfRank(int rank) const;
  int RankFromEnd(int cards) const { return pile.Item(pile.Count() - cards)->rank; }

  const GameBoard& board;
  const CardCollection &pile, &hand;
  const int level;
};
}
