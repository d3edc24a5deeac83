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

// Instead of challenges and daily goals the player has a row of slots with a goal in each. Their rewards fill a meter
// of stars, which buys a medal.
class ProgressionManager : public GoalsSystem {
 public:
  using GoalRewardHandler = std::function<void(const GoalRewardData& reward)>;
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::progressionSystem; }

  // Harmless while no progression runs.
  static IProgressionData* ProgressionData();
  static void CollecteGoalReward(int index, GoalRewardHandler callback);
  static void SkipGoal(int index);        // completes it for coins
  static void RefreshByCoins(int index);  // gives another goal
  static void RefreshByAd(int index);
  static void FreeRefresh(int index);
  static bool CanBeRefreshedByAd(int goalIndex);
  static bool CanBeRefreshed(int) { return true; }
  static int GetGoalIndex(const IGoalProgressionData* goal);  // -1 for none
  static void CheckOnReadyToCollectMedal(std::function<void(bool ready)> callback);

  // for the debug console
  static void ChangeGoal(int index, const GoalDefinition& newGoal, EnumGoalType type);
  static void ChangeDayilyTimer(int seconds);
  static void SpinRefreshTimer(int index);
  static void ResetAll();

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override;
};
}
