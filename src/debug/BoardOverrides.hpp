#pragma once

namespace cribbage {
class GameBoard;

// Scores that a tester has set for the next game of a mode.
struct BoardOverrides {
  static void ApplyOverridesToBoard(GameBoard& board);
};
}
