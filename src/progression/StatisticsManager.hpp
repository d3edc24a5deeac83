#pragma once
namespace cribbage {
enum class GameMode : int;
class GameBoard;

// What the player has played so far.
// FIXME: only games and streaks are counted, in the local store, until the back end keeps statistics.
struct StatisticsManager {
  static int TotalGameCount();
  static int GameCount(GameMode mode);
  static int TotalGamesLost();
  static int TutorialGamesCount();  // of the first game, which counts among the others too
  static int TutorialGamesLost();
  // Weighted: a skunk counts twice, a double skunk three times.
  static int GetWinLossStatistic(GameMode mode, int difficulty, bool win);
  static int CurrentWinStreak();
  static int CurrentLoseStreak();
  static void SetLastGameState(bool won);
  static void RecordGameStatistics(const GameBoard& board);
  static void RecordRound(GameMode, int, int, int, int, bool) {}
  static int TotalDollarsSpent() { return 0; }
  static double PercentageForHandScore(int points);  // how many of all hands are worth less
};
}
