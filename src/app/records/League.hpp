#pragma once
#include "base/archive.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
// The ladder of leagues, and what each costs.
struct League {
  std::string id, name, reward, icon, migrateToLeague;
  LeagueType type{};
  int level = 0, difficulty = 0;
  int medals() const;  // what it costs
  void Fields(Archive& a);
};
struct LeagueDefinition {
  std::vector<League> leagues;
  std::optional<std::vector<League>> leagues249;
  const std::vector<League>& Leagues() const { return leagues249 ? *leagues249 : leagues; }
  void Fields(Archive& a);
};
struct DataLeague {
  LeagueType leagueType{};
  int leagueCost = 0;
  void Fields(Archive& a);
};
struct DataDifficultyLeague {
  std::string difficultyType;
  std::vector<DataLeague> dataLeague;
  void Fields(Archive& a);
};
struct LeaguesConfigId {
  std::vector<DataDifficultyLeague> dataDifficultyLeague;
  void Fields(Archive& a);
};
}
