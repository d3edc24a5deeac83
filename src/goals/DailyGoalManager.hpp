#pragma once
#include "app/NotificationName.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// FIXME: no daily goals yet.
class DailyGoalManager : public GoalsSystem {
 public:
  static constexpr NotificationName GoalCreatedNotification{"DailyGoalManager.GoalCreatedNotification"},
      GoalCompletedNotification{"DailyGoalManager.GoalCompletedNotification"},
      GoalUpdatedNotification{"DailyGoalManager.GoalUpdatedNotification"},
      GoalChargeCompletedNotification{"DailyGoalManager.GoalChargeCompletedNotification"};
  static Ptr<ActiveDailyGoal> activeDailyGoal() { return {}; }
  static void LoadFirstGoal() {}
  static void CollectActiveGoal() {}
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::dailyGoals; }

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override {}
};
}
