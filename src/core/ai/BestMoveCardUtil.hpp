#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// The card that the strongest rule-based player would play or cut.
struct BestMoveCardUtil {
  static Ptr<PlayingCard> GetBetCardMove(const GameBoard& board);  // null when there is nothing to suggest
  static int ScoreMove(const GameBoard& board, const CardMove& move);
};
}
