#pragma once
#include "app/LocalUserSettings.hpp"
#include "app/Notifications.hpp"
#include "goals/GoalKeeper.hpp"

namespace cribbage {
// A goal a day, with a gift from the back end.
class DailyGoalManager : public GoalService<DailyGoalManager> {
 public:
  static constexpr NotificationName GoalCreatedNotification{"DailyGoalManager.GoalCreatedNotification"},
      GoalStartedNotification{Notifications::DailyGoalStarted},
      GoalUpdatedNotification{Notifications::DailyGoalUpdated},
      GoalCompletedNotification{Notifications::DailyGoalCompleted},
      GoalChargeCompletedNotification{"DailyGoalManager.GoalChargeCompletedNotification"},
      GoalExpiredNotification{Notifications::DailyGoalExpired};
  DailyGoalManager();

  static Ptr<ActiveDailyGoal> activeDailyGoal() { return Current(); }        // null before the first
  static const DailyGoal* lastActiveDailyGoal() { return LastCollected(); }  // null before one was collected
  static const GoalLists& AllDailyGoals();
  static std::string DailyGoalListId();

  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::dailyGoals; }
  engine::Local NextGoalTime() const override;
  const GoalLists& AllGoals() const override { return AllDailyGoals(); }
  std::string ListId() const override { return DailyGoalListId(); }

 protected:
  Ptr<ActiveDailyGoal> NewGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previous) override;
  void WasCollected() override;
};
}
