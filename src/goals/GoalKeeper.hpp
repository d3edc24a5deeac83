#pragma once
#include "app/ComponentManager.hpp"
#include "app/NotificationName.hpp"
#include "app/PlayerData.hpp"
#include "app/Setting.hpp"
#include "goals/ActiveDailyGoal.hpp"
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// Keeps the player at one goal: draws it from a list of the title data, stores it, and draws the next when it was
// collected or its time is over.
class GoalKeeper : public GoalsSystem, public IUpdatableService {
 public:
  struct Names {
    NotificationName created, started, updated, completed, chargeCompleted, expired;
    Setting<OptionalText> active, last;
  };
  explicit GoalKeeper(const Names& names) : names(names) {}
  const Names names;

  void Update() override;
  virtual engine::Local NextGoalTime() const = 0;  // when a goal may begin, or must end
  virtual const GoalLists& AllGoals() const = 0;
  virtual std::string ListId() const = 0;
  const DailyGoal* Find(const std::string& identifier);  // null for none
  std::vector<const DailyGoal*> Goals();                 // of the current list

  Ptr<ActiveDailyGoal> ActivateGoal(const DailyGoal& goal);  // null while this isn't activated
  void LoadNewGoal();                                        // when the player has none that goes on
  void Collect();
  void Save();
  void ForgetGoals();

 protected:
  struct Kept {
    Ptr<ActiveDailyGoal> active;
    std::optional<DailyGoal> last;  // of those collected
    bool isLoaded = false;
  };
  Kept& Mine();
  virtual Kept& MyPlace() = 0;  // in the player's data
  virtual Ptr<ActiveDailyGoal> NewGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previous) = 0;
  virtual std::vector<DailyGoalType> TypesToAvoid();
  virtual void WasCollected() {}
  void ActivateGoalSystem() override;

 private:
  const std::vector<DailyGoal>& Definitions();
  const DailyGoal* FirstAvailableGoal();
  std::vector<DailyGoal> definitions;  // each with its list and category
  double lastUpdateTime = 0;
};

// What screens ask and tell one of the two services; harmless before it has started.
template <class Manager>
class GoalService : public GoalKeeper {
 public:
  GoalService(const Setting<OptionalText>& active, const Setting<OptionalText>& last)
      : GoalKeeper({.created = Manager::GoalCreatedNotification,
                    .started = Manager::GoalStartedNotification,
                    .updated = Manager::GoalUpdatedNotification,
                    .completed = Manager::GoalCompletedNotification,
                    .chargeCompleted = Manager::GoalChargeCompletedNotification,
                    .expired = Manager::GoalExpiredNotification,
                    .active = active,
                    .last = last}) {}
  static Manager* Shared() { return shared; }
  static const DailyGoal* GoalById(const std::string& identifier) {
    return shared ? shared->Find(identifier) : nullptr;
  }
  static void LoadFirstGoal() {
    if (shared && !shared->Mine().active) shared->LoadNewGoal();
  }
  static void CollectActiveGoal() {
    if (shared) shared->Collect();
  }

  // for tests
  static void CompleteActiveGoal() {
    if (const auto goal = Current()) goal->CompleteProgress();
  }
  static void ExpireActiveGoal() {
    if (const auto goal = Current(); goal && goal->isStarted())
      goal->expirationTimeStamp = engine::TheClock().UtcNow() + std::chrono::seconds(10);
  }
  static void ResetGoals() {
    if (shared) shared->ForgetGoals(), shared->LoadNewGoal();
  }

 protected:
  static Ptr<ActiveDailyGoal> Current() { return shared ? shared->Mine().active : nullptr; }
  static const DailyGoal* LastCollected() { return shared && shared->Mine().last ? &*shared->Mine().last : nullptr; }
  void InitSharedManager() override {
    shared = static_cast<Manager*>(this);
    ComponentManager::TryAddServiceToList(*this);
  }

 private:
  struct Own : Kept {};
  Kept& MyPlace() override { return PlayerData::Of<Own>(); }
  static inline Manager* shared = nullptr;
};
}
