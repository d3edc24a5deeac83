#pragma once
#include <functional>

#include "core/ai/AIProfileDataContainer.hpp"
#include "core/ai/GameControllerDisplayless.hpp"
#include "core/ai/Logger.hpp"
#include "core/rules/ICribPlayer.hpp"

// How strong the computer players are: who wins against whom, and ratings that follow from many games.
namespace cribbage {
struct SimulatedPlayers {
  static std::vector<std::string> AllNames(const AIProfileDataContainer& profiles);
  // Null, and a line in the log, when there is no such player.
  static Ptr<ICribPlayer> PlayerFromName(const std::string& name, const AIProfileDataContainer& profiles,
                                         const std::shared_ptr<ILogger>& logger);
};

// Win rates of the row's player against the column's; -1 where a player would meet itself.
struct WinRateMatrix {
  explicit WinRateMatrix(std::vector<std::string> names);
  void Set(size_t row, size_t column, float rate);
  std::string Csv() const;
  std::string NamesLine() const;  // both lines in figure spaces, for a screen that shows them below each other
  std::string RowLine(size_t row) const;
  static std::string FileName(const std::string& sortableTime, int gamesEach);  // of "2021-03-04 05:06:07Z"

  std::vector<std::string> names;
  std::vector<std::vector<float>> rates;
};

// The same players against each other, many times.
struct ShowdownTotals {
  void Add(const std::map<int, GameControllerDisplayless::Result>& game);
  std::string Line(int playerId, const std::string& name) const;
  std::map<int, std::pair<int64_t, int>> scoreAndWins;  // by player
  int games = 0;
};

class EloSimulation {
 public:
  using Ratings = std::map<std::string, std::vector<double>>;
  // Plays one game of two players and tells their scores.
  using Play = std::function<std::array<int, 2>(const std::string& first, const std::string& second)>;

  Ratings RunSingleEloSimulation(const std::vector<std::string>& names, const Play& play) const;
  void UpdateRatings(std::array<std::vector<double>*, 2> ratings, std::array<int, 2> scores) const;
  void Average(Ratings& averaged, const Ratings& run) const;
  std::string Csv(const std::vector<std::string>& names, const Ratings& averaged) const;
  std::string FileName() const;

  int numGames = 1000, averageOver = 10, numGamesForMinKFactor = 100;
  double startingRating = 1500, tenfoldFactor = 400, logisticDivider = .1;
  float kFactorMax = 32, kFactorMin = 10;
};
}
