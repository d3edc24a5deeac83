#include "progression/StatisticsManager.hpp"

#include "app/StorageManager.hpp"
#include "core/rules/FirstGameBoard.hpp"

namespace cribbage {
namespace {
struct PlayedGames {
  std::map<std::string, int> counts;   // by the mode's name
  std::map<std::string, int> results;  // weighted, by mode, difficulty and outcome
  int streak = 0;                      // of wins above 0, of losses below
  int lost = 0, tutorialGames = 0, tutorialLost = 0;
  void Fields(Archive& a) {
    a("counts", counts), a("results", results), a("streak", streak);
    a("lost", lost), a("tutorialGames", tutorialGames), a("tutorialLost", tutorialLost);
  }
};
constexpr auto kPlayedGames = "playedGames";
PlayedGames Played() { return StorageManager::LocalValue<PlayedGames>(kPlayedGames); }
}

static std::string ResultKey(GameMode mode, int difficulty, bool win) {
  return fmt::format("{} {} {}", Name(mode), difficulty, win ? "won" : "lost");
}
int StatisticsManager::GetWinLossStatistic(GameMode mode, int difficulty, bool win) {
  return Played().results[ResultKey(mode, difficulty, win)];
}
int StatisticsManager::TotalGameCount() {
  int total = 0;
  for (auto& [mode, count] : Played().counts) total += count;
  return total;
}
int StatisticsManager::GameCount(GameMode mode) { return Played().counts[std::string(Name(mode))]; }
int StatisticsManager::TotalGamesLost() { return Played().lost; }
int StatisticsManager::TutorialGamesCount() { return Played().tutorialGames; }
int StatisticsManager::TutorialGamesLost() { return Played().tutorialLost; }
int StatisticsManager::CurrentWinStreak() { return std::max(0, Played().streak); }
int StatisticsManager::CurrentLoseStreak() { return std::max(0, -Played().streak); }

void StatisticsManager::SetLastGameState(bool won) {
  auto played = Played();
  played.streak = won ? std::max(0, played.streak) + 1 : std::min(0, played.streak) - 1;
  StorageManager::SetLocalValue(kPlayedGames, played);
}
void StatisticsManager::RecordGameStatistics(const GameBoard& board) {
  auto played = Played();
  const auto& configuration = board.configuration;
  ++played.counts[std::string(Name(configuration.gameMode))];
  const bool isTutorial = dynamic_cast<const FirstGameBoard*>(&board);
  played.lost += !board.iWon();
  played.tutorialGames += isTutorial;
  played.tutorialLost += isTutorial && !board.iWon();
  played.results[ResultKey(configuration.gameMode, configuration.difficulty, board.iWon())] += board.IsDoubleSkunk() ? 3
                                                                                               : board.IsSkunk()     ? 2
                                                                                                                 : 1;
  StorageManager::SetLocalValue(kPlayedGames, played);
}

double StatisticsManager::PercentageForHandScore(int points) {
  static constexpr double percentages[] = {0,     7.89,  8.67,  30.55, 34.48, 56.60, 62.02, 75.77, 81.58, 90.18,
                                           92.90, 95.79, 96.11, 98.49, 98.60, 99.28, 99.34, 99.78, 99.87, 99.87,
                                           99.89, 99.95, 99.96, 99.97, 99.97, 99.97, 99.97, 99.97, 99.99, 100};
  const auto at = static_cast<size_t>(points);
  return at < std::size(percentages) ? percentages[at] : 0;
}
}
