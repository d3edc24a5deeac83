#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// How the game stood when both devices last knew it alike. What a peer says about the time since can be checked.
class LastAgreement {
 public:
  void Set(const GameBoard& board, double now);  // by a clock that nobody sets
  // Only moves made since may be missing, and no more may have happened than there was time for.
  bool CanLeadTo(const GameBoard& board, int ownSeat, double now) const;

 private:
  std::vector<int> scores;
  int round = 0;
  std::string dealt;
  double at = 0;
};
}
