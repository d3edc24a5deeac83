#pragma once
#include "app/NotificationName.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/GoalsSystem.hpp"

namespace cribbage {
ENUMERATION(EnumTemporaryGoalType, secondDaily, weekly)

// FIXME: no temporary goals yet.
class TemporaryGoalManager : public GoalsSystem {
 public:
  static constexpr NotificationName GoalCreatedNotification{"TemporaryGoalManager.GoalCreatedNotification"},
      GoalCompletedNotification{"TemporaryGoalManager.GoalCompletedNotification"},
      GoalUpdatedNotification{"TemporaryGoalManager.GoalUpdatedNotification"},
      GoalChargeCompletedNotification{"TemporaryGoalManager.GoalChargeCompletedNotification"};
  static Ptr<ActiveDailyGoal> activeTemporaryGoal() { return {}; }
  static EnumTemporaryGoalType TemporaryGoalType() { return EnumTemporaryGoalType::secondDaily; }
  static std::string TemporaryGoalListId() { return {}; }
  static bool IsRunned() { return false; }
  static bool IsAnyTemporatyGoalTypeActive() { return false; }
  static void LoadFirstGoal() {}
  static void CollectActiveGoal() {}
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::temporaryGoals; }

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override { IsActivated = false; }
};
}
