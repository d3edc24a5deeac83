#pragma once
#include <set>

#include "goals/slots/ProgressionData.hpp"

namespace cribbage {
struct ProgressionBuilder {
  static Ptr<ProgressionData> CreateNewProgressionData(const std::string& version);  // null for an unknown one
};

// Decides which goal each slot gets.
struct GoalProgressionBuilder {
  static void CheckOnCorrectGoalsAmount(ProgressionData& data);
  static void CreateNewGoalProgression(size_t index, ProgressionData& data);
  static Ptr<GoalProgressionData> CreateGoalProgression(EnumGoalType type, const GoalDefinition& goal,
                                                        const std::string& version);
  static void RestoreCounter(GoalProgressionData& slot, const ActionProgressData& saved);  // throws for an unknown one
  static EnumGoalType GetGoalType(const std::string& text);
  static const GoalDefinition& GetRandomGoal(EnumGoalType goalType, const std::set<std::string>& goalWithTheSameType);
};
}
