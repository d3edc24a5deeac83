#pragma once
#include <vector>

#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(AIType, Legacy, DataDriven)

// An opponent: a rule-based player of a level, or the profile of a difficulty.
struct AITypeData {
  AIType Type = AIType::Legacy;
  int Difficulty = 1;
  bool operator==(const AITypeData&) const = default;
  void Fields(Archive& a) { a("Type", Type), a("Difficulty", Difficulty); }
};

// An opponent for each difficulty that a player can choose.
class AIDifficultyTableData {
 public:
  static constexpr int MaxAiDifficulty = 6, MinAiDifficulty = 1, DDAILevelStart = 100;
  explicit AIDifficultyTableData(std::vector<int> DefaultArray) : DefaultArray(std::move(DefaultArray)) { Prepare({}); }
  // A list of numbers: 3 is a level, 300 a difficulty with a profile. Anything else gives the default.
  void Prepare(const std::string& json);
  bool IsEnable() const { return !opponents.empty(); }
  const AITypeData& GetAIPlayerData(int league) const;

 private:
  std::vector<int> DefaultArray;
  std::vector<AITypeData> opponents;
};

// The tables that a game chooses its opponent from.
class AIConfigByLeagueArray {
 public:
  void Prepare(const std::string& main, const std::string& fallback, const std::string& tutorialCompleted) {
    byLeague.Prepare(main), byLeagueDefault.Prepare(fallback), byLeagueTutorialCompleted.Prepare(tutorialCompleted);
  }
  const AITypeData& GetAIPlayerDataByLeague(int league, bool tutorialSkipped) const {
    return TableFor(byLeague, tutorialSkipped).GetAIPlayerData(league);
  }
  const AITypeData& GetAIPlayerDataByLeagueDefault(int league, bool tutorialSkipped) const {
    return TableFor(byLeagueDefault, tutorialSkipped).GetAIPlayerData(league);
  }

 private:
  const AIDifficultyTableData& TableFor(const AIDifficultyTableData& table, bool tutorialSkipped) const {
    return !tutorialSkipped && byLeagueTutorialCompleted.IsEnable() ? byLeagueTutorialCompleted : table;
  }
  AIDifficultyTableData byLeague{{1, 2, 3, 4, 5, 6}}, byLeagueDefault{{1, 2, 3, 4, 5, 6}},
      byLeagueTutorialCompleted{{}};
};
}
