#pragma once
#include "core/rules/Moves.hpp"

namespace cribbage {
class GameBoard;

// What the computer does in the first deal of the guided first game; null whenever it is free to choose.
struct GuidedMoves {
  static Ptr<Move> Discard(const GameBoard& board);
  static Ptr<Move> CardPlay(const GameBoard& board);
};
}
