#pragma once
#include "app/NotificationManager.hpp"
#include "app/records/AchievementConfig.hpp"
#include "engine/time.hpp"
#include "goals/achievements/IProgressTrackingStrategy.hpp"

namespace cribbage {
// Keeps the count; each strategy adds what it hears.
class TrackingStrategy : public IProgressTrackingStrategy {
 public:
  bool IsCompleted() const final { return value >= target; }
  int TargetValue() const final { return target; }
  int CurrentValue() const final { return value; }
  bool IsCurrentValueUpdatedInSession() const final { return isUpdated; }
  Json StateForSerialization() const override { return value; }
  void Initialize(const Json& parameters, const Json& state) final;
  void DebugCompleteCurrentTier() final { Change(target); }
  void DebugSetLastButOneProgress() final { Change(target - 1); }

 protected:
  virtual void Begin(const Json& parameters) = 0;  // observes what counts
  virtual void Restore(const Json& state);         // not called at a tier's beginning
  void Change(int newValue);                       // and tells so
  void Add(int more) { Change(std::min(value + more, target)); }

  // A completed tier counts no more.
  void Count(NotificationName event) {
    NotificationManager::AddObserver(this, event, [this] { AddUnlessCompleted(1); });
  }
  template <class T, class F>
  void Count(NotificationName event, F points) {  // what the event's data are worth
    NotificationManager::AddObserver(this, event, [this, points](const Notification& n) {
      if (const T* data = n.Data<T>()) AddUnlessCompleted(int(points(*data)));
    });
  }
  template <class T, class F>
  void Hear(NotificationName event, F handle) {
    NotificationManager::AddObserver(this, event, [this, handle](const Notification& n) {
      if (const T* data = n.Data<T>(); data && !IsCompleted()) handle(*data);
    });
  }

  int value = 0;

 private:
  void AddUnlessCompleted(int more) {
    if (more != 0 && !IsCompleted()) Add(more);
  }
  int target = 0;
  bool isUpdated = false;
};

struct DatedCount {
  int trackingState = 0;
  std::string trackingStateData;
  void Fields(Archive& a);
};
// Counts days, or days in a row, by the calendar of the phone.
class DayStrategy : public TrackingStrategy {
 public:
  Json StateForSerialization() const final;

 protected:
  void Restore(const Json& state) final;
  bool IsNew() const { return !last; }
  std::optional<int> DaysSinceLast() const;  // negative when the calendar was turned back
  void CountToday();
  void CountTodayInARow();                         // a missed day begins anew
  void EndBrokenRow();                             // one that was missed while nobody played
  void AfterTheStart(void (DayStrategy::*run)());  // once somebody listens

 private:
  std::optional<std::chrono::local_days> last;
};

bool IsBrokenRow(const ProgressTrackingStrategyData& counted, const Json& state);  // days in a row, and one was missed

using StrategyMaker = std::unique_ptr<IProgressTrackingStrategy> (*)();
bool RegisterStrategy(ProgressStrategyType type, StrategyMaker make);
std::unique_ptr<IProgressTrackingStrategy> MakeStrategy(ProgressStrategyType type);  // null for none
}

// STRATEGY(CompleteChallenge, CompleteChallengeProgressTrackingStrategy, TrackingStrategy) { Count(..); }
#define STRATEGY(type, Class, Base)                                                                               \
  class Class : public Base {                                                                                     \
    using Self = Class;                                                                                           \
    void Begin(const Json& parameters) override;                                                                  \
  };                                                                                                              \
  static const bool has##type =                                                                                   \
      RegisterStrategy(ProgressStrategyType::type,                                                                \
                       []() -> std::unique_ptr<IProgressTrackingStrategy> { return std::make_unique<Class>(); }); \
  void Class::Begin([[maybe_unused]] const Json& parameters)
