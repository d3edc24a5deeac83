#pragma once
#include "core/rules/Enums.hpp"

namespace cribbage {
class GameBoard;

// Scores at which a tester lets the new games of a mode begin: current and previous ones, the player's first.
struct BoardOverrides {
  static BoardOverrides OverridesForBoard(const GameBoard& board);
  static void ApplyOverridesToBoard(GameBoard& board);
  void SaveFor(GameMode mode) const;
  static void Clear(GameMode mode);
  static bool IsOn(GameMode mode);

  bool enabled = false;
  int p1 = 0, p1p = 0, p2 = 0, p2p = 0;
};
}
