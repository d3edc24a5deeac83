#pragma once
#include "app/Service.hpp"
#include "app/Singletons.hpp"

namespace cribbage {
// FIXME: no goal system runs yet.
class GoalsSystemManager : public SingleToneClass<GoalsSystemManager> {};
class GoalsSystem : public ReadyService {};
class ChallengeManager : public GoalsSystem {};
class DailyGoalManager : public GoalsSystem {};
class TemporaryGoalManager : public GoalsSystem {};
class ProgressionManager : public GoalsSystem {};
}
