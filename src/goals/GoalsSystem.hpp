#pragma once
#include "app/Service.hpp"
#include "app/Singletons.hpp"
#include "base/enums.hpp"
#include "goals/ActiveChallenge.hpp"

namespace cribbage {
// FIXME: no goal system runs yet.
ENUMERATION(EnumGoalsSystem, none, oldGoalsSystem, newGoalsSystem)
class GoalsSystemManager : public SingleToneClass<GoalsSystemManager> {
 public:
  EnumGoalsSystem runningGoalSystem{};
};
class GoalsSystem : public ReadyService {};
class ChallengeManager : public GoalsSystem {
 public:
  static void EnumerateActiveChallenges(const std::function<void(ActiveChallenge&)>&) {}
};
class DailyGoalManager : public GoalsSystem {};
ENUMERATION(TemporaryGoalTypes, secondDaily, weekly)
class TemporaryGoalManager : public GoalsSystem {
 public:
  static TemporaryGoalTypes TemporaryGoalType() { return TemporaryGoalTypes::secondDaily; }
  static std::string TemporaryGoalListId() { return {}; }
};
class ProgressionManager : public GoalsSystem {};
}
