#pragma once
#include "base/counted.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(GoalState, Initialized, Charging, Started, Completed, Collected, Expired, Unknown)

// The data of the daily goal's notifications.
// FIXME: only what others read until goals are built.
class ActiveDailyGoal : public Counted {
 public:
  GoalState state = GoalState::Initialized;
  int counter = 0;
};
}
