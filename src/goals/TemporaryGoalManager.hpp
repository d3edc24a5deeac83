#pragma once
#include "app/LocalUserSettings.hpp"
#include "app/Notifications.hpp"
#include "goals/GoalKeeper.hpp"

namespace cribbage {
ENUMERATION(EnumTemporaryGoalType, secondDaily, weekly)

// The lists of goals, by how much work they are.
struct GoalDifficultyUtil {
  static constexpr auto FirstDifficulty = "Short";
  static std::string DifficultyUp(const std::string& current);
  static std::string DifficultyDown(const std::string& current);
};

// What the second goal can be.
class ITemporaryGoalType : public engine::Living {
 public:
  virtual ~ITemporaryGoalType() = default;
  virtual EnumTemporaryGoalType TemporaryGoalType() const = 0;
  virtual const GoalLists& AllTemporaryGoals() const = 0;
  virtual std::string TemporaryGoalListId() const = 0;
  virtual engine::Local NexGoalTime() const = 0;
  virtual void CollectActivateGoal() {}
};

// A second goal beside the daily one, for the day or for the week, as the variables say.
class TemporaryGoalManager : public GoalService<TemporaryGoalManager> {
 public:
  static constexpr NotificationName GoalCreatedNotification{"TemporaryGoalManager.GoalCreatedNotification"},
      GoalStartedNotification{"TemporaryGoalManager.GoalStartedNotification"},
      GoalUpdatedNotification{"TemporaryGoalManager.GoalUpdatedNotification"},
      GoalCompletedNotification{Notifications::TemporaryGoalCompleted},
      GoalChargeCompletedNotification{"TemporaryGoalManager.GoalChargeCompletedNotification"},
      GoalExpiredNotification{Notifications::TemporaryGoalExpired};
  TemporaryGoalManager();

  static bool IsRunned() { return Shared() && Shared()->IsActivated; }
  static bool IsAnyTemporatyGoalTypeActive() { return Shared() && Shared()->temporaryGoalType; }
  static EnumTemporaryGoalType TemporaryGoalType();  // the second daily one when there is none
  static std::string TemporaryGoalListId();
  static Ptr<ActiveDailyGoal> activeTemporaryGoal() { return Current(); }        // null before the first
  static const DailyGoal* lastActiveTemporaryGoal() { return LastCollected(); }  // null before one was collected

  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::temporaryGoals; }
  engine::Local NextGoalTime() const override { return temporaryGoalType->NexGoalTime(); }
  const GoalLists& AllGoals() const override { return temporaryGoalType->AllTemporaryGoals(); }
  std::string ListId() const override { return temporaryGoalType->TemporaryGoalListId(); }

 protected:
  void ActivateGoalSystem() override;
  Ptr<ActiveDailyGoal> NewGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previous) override;
  std::vector<DailyGoalType> TypesToAvoid() override;
  void WasCollected() override { temporaryGoalType->CollectActivateGoal(); }

 private:
  std::unique_ptr<ITemporaryGoalType> temporaryGoalType;
};
}
