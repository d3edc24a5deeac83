#pragma once
#include <string>

#include "app/records/Tasks.hpp"
#include "base/counted.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(GoalState, Initialized, Charging, Started, Completed, Collected, Expired, Unknown)

// The data of the daily goal's notifications.
// FIXME: only what others read until goals are built.
class ActiveDailyGoal : public Counted {
 public:
  std::string identifier, title, giftRequest;
  const DailyGoal* goal() const { return nullptr; }  // null for an unknown one
  GoalState state = GoalState::Initialized;
  int counter = 0;
  float progress() const { return 0; }
  std::string progressString() const { return {}; }
  float timeRemaining() const { return 0; }
  void Start() {}
  void SendUpdatedNotification() {}
};
class TemporaryActiveGoal : public ActiveDailyGoal {};
}
