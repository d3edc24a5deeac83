#include "core/ai/AIDifficultyTableData.hpp"

#include "base/log.hpp"

namespace cribbage {
void AIDifficultyTableData::Prepare(const std::string& json) {
  std::vector<int> numbers;
  if (!FromText(json, numbers).empty() || numbers.empty()) numbers = DefaultArray;
  opponents.clear();
  for (const int number : numbers) {
    const bool hasProfile = number >= DDAILevelStart;
    const int difficulty = std::clamp(hasProfile ? number / DDAILevelStart : number, MinAiDifficulty, MaxAiDifficulty);
    opponents.push_back({hasProfile ? AIType::DataDriven : AIType::Legacy, difficulty});
  }
}

const AITypeData& AIDifficultyTableData::GetAIPlayerData(int league) const {
  const int index = league > 0 ? league - 1 : league, last = static_cast<int>(opponents.size()) - 1;
  const char* found = index < 0      ? "did exist, so return minimum value"
                      : index > last ? "did exist, so return maximum value"
                                     : "exist, so return value";
  LogDebug("[AIDifficultyTableData][GetAIPlayerData] league: {} {}", league, found);
  return opponents.at(static_cast<size_t>(std::clamp(index, 0, last)));
}
}
