#include "core/ai/AIConfigByMatchStreak.hpp"

#include "base/log.hpp"

namespace cribbage {
void AIConfigByMatchStreak::Prepare(const std::string& config) {
  std::vector<int> numbers;
  const auto problems = FromText(config, numbers);
  LogDebug("[AIConfigByMatchStreak][GetMatchStreakArray] config: {}", config);
  if (!problems.empty())
    LogDebug("[AIConfigByMatchStreak][GetMatchStreakArray] this config: {}, has error: {}", config, problems[0]);
  if (problems.empty() && numbers.size() >= 3) thresholds = {numbers[0], numbers[1], numbers[2]};
}

int AIConfigByMatchStreak::StepFor(const PlayerForm& form) const {
  const auto log = [](const char* reason, int threshold) {
    LogDebug("[AIConfigByMatchStreak][GetAIPlayerDataByLevel] Player {} >= {})", reason, threshold);
  };
  if (form.daysInactive >= thresholds->inactivityDaysForDifficultyDown)
    return log("is Inactive For Long Time (inactivity", thresholds->inactivityDaysForDifficultyDown), -1;
  if (form.winStreak >= thresholds->winStreakForDifficultyUp)
    return log("has win streak (win", thresholds->winStreakForDifficultyUp), 1;
  if (form.loseStreak >= thresholds->loseStreakForDifficultyDown)
    return log("has lose streak (lose", thresholds->loseStreakForDifficultyDown), -1;
  return 0;
}

AITypeData AIConfigByMatchStreak::GetAIPlayerDataByLevel(int level, AIType type, const PlayerForm& form) {
  LogDebug("[AIConfigByMatchStreak][GetAIPlayerDataByLevel] level: {}, aiType: {}", level, Name(type));
  const int step = thresholds ? StepFor(form) : 0;
  if (step == 0) {
    previousAITypeData.reset();
    return {type, level};
  }
  if (form.isNewGame || !previousAITypeData) {
    const int base = previousAITypeData ? previousAITypeData->Difficulty : level;
    previousAITypeData = {
        type, std::clamp(base + step, AIDifficultyTableData::MinAiDifficulty, AIDifficultyTableData::MaxAiDifficulty)};
  }
  return *previousAITypeData;
}
}
