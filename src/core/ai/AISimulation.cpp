#include "core/ai/AISimulation.hpp"

#include <cmath>

#include "base/log.hpp"
#include "base/random.hpp"
#include "core/ai/ComputerPlayer.hpp"
#include "core/ai/CribPlayerDataDriven.hpp"
#include "core/ai/CribPlayerRandom.hpp"

namespace cribbage {
static constexpr std::string_view legacyName = "CSharpCode";

std::vector<std::string> SimulatedPlayers::AllNames(const AIProfileDataContainer& profiles) {
  std::vector<std::string> names = {"Random"};
  for (int level = 1; level <= 6; ++level) names.push_back(fmt::format("{}{}", legacyName, level));
  for (auto& profile : profiles.GetAllSorted()) names.push_back(profile.name);
  return names;
}

static void LogFault(ILogger& logger, const std::string& text) {
  logger.Log(text, {1, 0, 0, 1});
  LogError("{}", text);
}

Ptr<ICribPlayer> SimulatedPlayers::PlayerFromName(const std::string& name, const AIProfileDataContainer& profiles,
                                                  const std::shared_ptr<ILogger>& logger) {
  if (auto profile = profiles.FromName(name)) return New<CribPlayerDataDriven>(logger, std::move(profile), name);
  if (name.find(legacyName) != name.npos) {
    if (name.size() <= legacyName.size()) return New<ComputerPlayer>(6);
    if (name.back() >= '0' && name.back() <= '9') return New<ComputerPlayer>(name.back() - '0');
    LogFault(*logger,
             fmt::format("[{}] has poor formatting for a custom difficulty CSharpCode reference, setting to 6", name));
    return New<ComputerPlayer>(6);
  }
  if (name == "Random") return New<CribPlayerRandom>(logger);
  LogFault(*logger, fmt::format("AI Profile [{}] is not a defined profile", name));
  return {};
}

WinRateMatrix::WinRateMatrix(std::vector<std::string> players)
    : names(std::move(players)), rates(names.size(), std::vector<float>(names.size(), -1)) {}
void WinRateMatrix::Set(size_t row, size_t column, float rate) {
  rates.at(row).at(column) = rate;
  rates.at(column).at(row) = 1 - rate;
}
std::string WinRateMatrix::Csv() const {
  std::string csv = fmt::format(" ,{}\n", fmt::join(names, ","));
  for (size_t row = 0; row < names.size(); ++row)
    csv += fmt::format("{},{:.7g}\n", names[row], fmt::join(rates[row], ","));
  return csv;
}
static constexpr size_t matrixFirstColumnWidth = 10, matrixColumnWidth = 7;
static constexpr std::string_view figureSpace = "\u2007";
static std::string Spaces(size_t count) {
  std::string spaces;
  for (; count; --count) spaces += figureSpace;
  return spaces;
}
static std::string Shortened(const std::string& name, size_t kept) { return name.substr(0, kept) + name.back(); }
std::string WinRateMatrix::NamesLine() const {
  std::string line = Spaces(matrixFirstColumnWidth);
  for (auto& name : names)
    line += " " + (name.size() > matrixColumnWidth ? Shortened(name, matrixColumnWidth - 1) : name);
  return line;
}
std::string WinRateMatrix::RowLine(size_t row) const {
  const auto& name = names.at(row);
  std::string line = name.size() > matrixFirstColumnWidth ? Shortened(name, matrixFirstColumnWidth - 3) + Spaces(1)
                                                          : name + Spaces(matrixFirstColumnWidth - name.size());
  for (const float rate : rates[row]) {
    const auto percent = rate == -1 ? "X" : fmt::format("{:.1f}%", rate * 100);
    const size_t before = rate == -1 ? 3 : 1, used = before + percent.size();
    line += Spaces(before) + percent + Spaces(matrixColumnWidth - std::min(used, matrixColumnWidth));
  }
  return line;
}
std::string WinRateMatrix::FileName(const std::string& sortableTime, int gamesEach) {
  std::string name = fmt::format("{}({}GamesEach).csv", sortableTime, gamesEach);
  std::ranges::replace(name, ' ', '_');
  std::ranges::replace(name, ':', '.');
  return name;
}

void ShowdownTotals::Add(const std::map<int, GameControllerDisplayless::Result>& game) {
  ++games;
  for (auto& [playerId, result] : game) {
    auto& [score, wins] = scoreAndWins[playerId];
    score += result.Score, wins += result.Win;
  }
}
std::string ShowdownTotals::Line(int playerId, const std::string& name) const {
  const auto& [score, wins] = scoreAndWins.at(playerId);
  return fmt::format("  [{}] Score: {} Win: {}({:.2f}%)", name, score, wins, 100. * wins / games);
}

void EloSimulation::UpdateRatings(std::array<std::vector<double>*, 2> ratings, std::array<int, 2> scores) const {
  const float games = static_cast<float>(ratings[0]->size() + ratings[1]->size()) * .5f;
  const float experience = std::clamp(games / static_cast<float>(numGamesForMinKFactor), 0.f, 1.f);
  const float factor = kFactorMax + (kFactorMin - kFactorMax) * experience;
  const std::array before = {ratings[0]->back(), ratings[1]->back()};
  for (size_t own = 0; own < 2; ++own) {
    const size_t other = 1 - own;
    const double expected = 1 / (std::pow(10, (before[other] - before[own]) / tenfoldFactor) + 1);
    const double actual = 1 / (std::exp((scores[other] - scores[own]) / logisticDivider) + 1);
    ratings[own]->push_back(before[own] + (actual - expected) * factor);
  }
}

EloSimulation::Ratings EloSimulation::RunSingleEloSimulation(const std::vector<std::string>& names,
                                                             const Play& play) const {
  Ratings ratings;
  for (auto& name : names) ratings[name] = {startingRating};
  std::vector<std::string> pool = names;
  while (pool.size() > 1) {
    const int count = static_cast<int>(pool.size());
    const int first = Rng().Range(0, count);
    int second = first;
    while (second == first) second = Rng().Range(0, count);
    const std::string seated[] = {pool[static_cast<size_t>(first)], pool[static_cast<size_t>(second)]};
    UpdateRatings({&ratings[seated[0]], &ratings[seated[1]]}, play(seated[0], seated[1]));
    for (auto& name : seated)
      if (std::ssize(ratings[name]) >= numGames) std::erase(pool, name);
  }
  return ratings;
}

void EloSimulation::Average(Ratings& averaged, const Ratings& run) const {
  for (auto& [name, ratings] : run) {
    auto& sums = averaged.try_emplace(name, static_cast<size_t>(numGames)).first->second;
    sums.resize(std::min(sums.size(), ratings.size()));
    for (size_t i = 0; i < sums.size(); ++i) sums[i] += ratings[i] / averageOver;
  }
}

std::string EloSimulation::Csv(const std::vector<std::string>& names, const Ratings& averaged) const {
  std::string csv;
  for (auto& name : names) csv += fmt::format("{},{:.1f}\n", name, fmt::join(averaged.at(name), ","));
  return csv;
}
std::string EloSimulation::FileName() const {
  return fmt::format("ELO_progression_{}_{}_{}_{}_{}.csv", kFactorMin, kFactorMax, numGamesForMinKFactor,
                     logisticDivider, tenfoldFactor);
}
}
