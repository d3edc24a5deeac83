#pragma once

namespace cribbage {
class GameBoard;

// FIXME: collects nothing until the debug console is built.
struct DebugListener {
  static void Start() {}
};
struct BoardOverrides {
  static void ApplyOverridesToBoard(GameBoard&) {}
};
}
