#pragma once
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// FIXME: no daily goals yet.
class DailyGoalManager : public GoalsSystem {
 public:
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::dailyGoals; }

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override {}
};
}
