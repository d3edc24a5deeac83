#pragma once
#include "base/date.hpp"
#include "engine/time.hpp"
#include "goals/TaskCounter.hpp"

namespace cribbage {
class GoalKeeper;
ENUMERATION(GoalState, Initialized, Charging, Started, Completed, Collected, Expired, Unknown)

// The goal that a player is at. It may have to wait for its day, and then ends with it.
class ActiveDailyGoal : public TaskCounter {
 public:
  // It waits for the next day when the one before was collected on this.
  static Ptr<ActiveDailyGoal> CreateActiveGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previousActiveGoal);

  std::string identifier, title;
  GoalState state = GoalState::Initialized;
  int n = 0;
  Utc createdTimeStamp{}, availableTimeStamp{}, expirationTimeStamp{}, completedTimeStamp{};
  std::string giftRequest;  // with this number the back end gives its gift once, however often it is asked

  const DailyGoal* goal() const;  // null when the title data has it no more
  float progress() const { return float(counter) / float(std::max(n, 1)); }
  std::string progressString() const;
  float timeRemaining() const;  // seconds, until it begins or ends
  std::string timeRemainingString() const;
  bool isCharging() const { return state == GoalState::Charging; }
  bool isStarted() const { return state == GoalState::Started; }
  bool isCompleted() const { return state == GoalState::Completed; }
  bool isCollected() const { return state == GoalState::Collected; }
  bool isExpired() const { return state == GoalState::Expired; }
  bool IsOver() const { return isCollected() || isExpired(); }

  void Start();
  void Update();
  void AwakeFromFile();
  void CompleteRecharge() { CompleteRechargeWithDelay(0); }
  void CompleteRechargeWithDelay(float delay);
  void IncrementCounter(int value);
  void CompleteProgress();
  void ResetProgress();
  void Collect();
  void SendUpdatedNotification();
  void Fields(Archive& a) override;

 protected:
  void Begin(const DailyGoal& goal, const ActiveDailyGoal* previous);
  virtual GoalKeeper* Keeper() const;
  virtual int LeastPlayTime() const { return 3600; }  // seconds; one that begins late gets another day
  virtual void CountCompleted();

 private:
  void LoadNotifications();
  void ExpireAt(engine::Local time, int leastSeconds);
  std::optional<CountedTask> Task() const override;
  void Add(int value) override { IncrementCounter(value); }
  void Reset() override { ResetProgress(); }
};

// The second goal, for the day or the week.
class TemporaryActiveGoal : public ActiveDailyGoal {
 public:
  static Ptr<ActiveDailyGoal> CreateActiveGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previousActiveGoal);

 private:
  GoalKeeper* Keeper() const override;
  int LeastPlayTime() const override;
  void CountCompleted() override {}
};
}
