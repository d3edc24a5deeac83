#pragma once
#include "goals/slots/ProgressionData.hpp"

namespace cribbage {
// The first goals are always the same, and the first medal is given away.
struct FTUEProgressionSystemController {
  static constexpr int FTUE_CN_REWARD = 25;  // held back from the display until the first goal is collected
  static void InitFTUEProgressionSystemController(bool reset);
  static bool IsFTUEPassed();
  static bool FakeFTUEGoalIsPassed();
  static bool NeedToGiveFTUEReward();
  static void RewardWasGiven();
  static const GoalDefinition* CheckOnFTUEGoal(int goalIndex);  // null: the slot draws its goal
  static void CheckOnPassFTUE(const IGoalProgressionData& goal);
  static bool IsFirstFTUEStep(const IGoalProgressionData& goal);
  static bool CheckOnActivateProgress(const IGoalProgressionData& goal);
  static void RunTutorialForDebug();
};
}
