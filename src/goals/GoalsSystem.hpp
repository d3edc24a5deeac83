#pragma once
#include "app/Service.hpp"
#include "app/Singletons.hpp"
#include "base/enums.hpp"

namespace cribbage {
// FIXME: no goal system runs yet.
class GoalsSystemManager : public SingleToneClass<GoalsSystemManager> {};
class GoalsSystem : public ReadyService {};
class ChallengeManager : public GoalsSystem {};
class DailyGoalManager : public GoalsSystem {};
ENUMERATION(TemporaryGoalTypes, secondDaily, weekly)
class TemporaryGoalManager : public GoalsSystem {
 public:
  static TemporaryGoalTypes TemporaryGoalType() { return TemporaryGoalTypes::secondDaily; }
};
class ProgressionManager : public GoalsSystem {};
}
