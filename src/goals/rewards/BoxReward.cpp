#include "goals/rewards/BoxReward.hpp"

#include "goals/GoalsSystem.hpp"

namespace cribbage {
REGISTER(BoxReward)

void BoxReward::SetForceMaterial(cribbage::EnumGoalType enumGoalType, bool) {
  EnumGoalType = enumGoalType;
  isForceSetMaterial = true;
}

void BoxReward::FirstFrame() {
  const bool isOldSystem = GoalsSystemManager::Instance().GoalsSystemType() == EnumGoalsSystem::oldGoalsSystem;
  isForceSetMaterial || !isOldSystem ? SetBoxMaterial() : Wrap(defaultMaterial, true);
}
void BoxReward::SetBoxMaterial() {
  isForceSetMaterial = false;
  switch (EnumGoalType) {
    case cribbage::EnumGoalType::bigDay: return Wrap(bigDayMaterial, true);
    case cribbage::EnumGoalType::day: return Wrap(dayMaterial, false);
    case cribbage::EnumGoalType::session: return Wrap(sessionMaterial, false);
  }
}
void BoxReward::Wrap(const engine::Art& paper, bool knot) {
  boxMateial->art = paper;
  knotObject->SetActive(knot);
}
}
