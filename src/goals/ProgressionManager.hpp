#pragma once
#include "goals/GoalsSystem.hpp"

namespace cribbage {
// FIXME: the second generation of goals isn't built yet.
class ProgressionManager : public GoalsSystem {
 public:
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::progressionSystem; }

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override {}
};
}
