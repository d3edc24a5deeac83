#pragma once

namespace cribbage {
class GameBoard;

// What testers do to the game on the table. Online it would change one side only, and a stranger would be stuck: there
// all but giving up throws, as it does without a game. The key that was pressed logs that.
struct TableCalls {
  static void MustBeOffline();
  static GameBoard& Game();
  static void ShowScores();  // at once, after they were set
  static void SetGameOver();
  static void Forfeit();
};
}
