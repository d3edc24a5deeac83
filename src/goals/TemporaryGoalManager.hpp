#pragma once
#include "goals/GoalsSystem.hpp"

namespace cribbage {
ENUMERATION(TemporaryGoalTypes, secondDaily, weekly)

// FIXME: no temporary goals yet.
class TemporaryGoalManager : public GoalsSystem {
 public:
  static TemporaryGoalTypes TemporaryGoalType() { return TemporaryGoalTypes::secondDaily; }
  static std::string TemporaryGoalListId() { return {}; }
  EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::temporaryGoals; }

 protected:
  void InitSharedManager() override {}
  void ActivateGoalSystem() override { IsActivated = false; }
};
}
