#pragma once
#include "goals/GoalsSystem.hpp"
#include "goals/rewards/Reward.hpp"
#include "goals/slots/ProgressionData.hpp"

namespace cribbage {
struct GoalRewardData {
  int stCurrency = 0;  // stars
  EnumGoalType goalType{};
  int goalIndex = 0;
  Ptr<Reward> rewardItem;
};

// FIXME: the second generation of goals isn't built yet.
class ProgressionManager : public GoalsSystem {
 public:
  using GoalRewardHandler = std::function<void(const GoalRewardData& reward)>;
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::progressionSystem; }

  // Harmless while no progression runs.
  static IProgressionData* ProgressionData() { return nullptr; }
  static void CollecteGoalReward(int, GoalRewardHandler) {}
  static void SkipGoal(int) {}
  static void RefreshByCoins(int) {}
  static void RefreshByAd(int) {}
  static void FreeRefresh(int) {}
  static bool CanBeRefreshedByAd(int) { return false; }
  static bool CanBeRefreshed(int) { return true; }
  static int GetGoalIndex(const IGoalProgressionData*) { return -1; }
  static void CheckOnReadyToCollectMedal(std::function<void(bool)> callback) { callback(false); }

  // for the debug console
  static void ChangeGoal(int, const GoalDefinition&, EnumGoalType) {}
  static void ChangeDayilyTimer(int) {}
  static void SpinRefreshTimer(int) {}
  static void ResetAll() {}

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override {}
};
}
