#pragma once
#include "base/archive.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
struct League;
ENUMERATION(AddMedalSource, DifficultyPurchase, ChallengeComplete)

// Where the player stands on the ladder of leagues.
struct LeagueInfo {
  int medalCount = 0;                                         // towards the next one
  std::string currentId = "league.10", nextId = "league.20";  // empty: there is none above

  LeagueInfo() = default;
  LeagueInfo(std::string currentId, std::string nextId, int medalCount)
      : medalCount(medalCount), currentId(std::move(currentId)), nextId(std::move(nextId)) {}
  LeagueInfo(LeagueType type, int medalCount);
  explicit LeagueInfo(std::string currentId);
  const League* current() const;  // null for an unknown league
  const League* next() const;
  LeagueInfo Copy() const { return *this; }
  bool operator==(const LeagueInfo&) const = default;
  void Fields(Archive& a);
};
}
