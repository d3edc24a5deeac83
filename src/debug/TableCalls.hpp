#pragma once
#include <string_view>

namespace cribbage {
class GameBoard;

// What testers do to the game on the table. Online it would change one side only, and a stranger would be stuck: there
// only an error with the name of the call is logged. Giving up is for everybody.
struct TableCalls {
  static bool MayPretend(std::string_view call);
  static GameBoard* Game(std::string_view call);  // null as well, and in the log, without a game
  static void ShowScores();                       // at once, after they were set
  static void SetGameOver();
  static void Forfeit();
};
}
