#include "goals/GoalsSystem.hpp"

#include "cloud/sdk/ZentoCloudSDKManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
engine::Task<> GoalsSystem::Initialize() {
  IsActivated = false;
  InitSharedManager();
  GoalsSystemManager::Instance().CheckOnActivateGoalSystem(*this);
  return engine::Finished();
}
void GoalsSystem::Activate() {
  IsActivated = true;
  LogInfo("CHOSEN {} GOALS SYSTEM ", Name(SystemType()));
  ActivateGoalSystem();
}

static bool IsConfigured() {
  const auto* cloud = ZentoCloudSDKManager::SharedManager();
  return cloud && cloud->ConfigurationService.IsReady();
}

GoalsSystemManager::GoalsSystemManager() {
  TryParse(engine::Preferences::Text(kChosen), EnumGoalsSystem::none, _runningGoalSystem);
  if (IsConfigured())
    CheckOnTypeOfGoalsSystem();
  else if (_runningGoalSystem == EnumGoalsSystem::none)  // else the last choice holds until the next start
    CoroutineHelper::Instance().StartRoutine(WaitInitExperimentData());
}
engine::Routine GoalsSystemManager::WaitInitExperimentData() {
  co_await engine::Until(IsConfigured);
  CheckOnTypeOfGoalsSystem();
  CheckOnWaitingToActivate();
}

void GoalsSystemManager::CheckOnTypeOfGoalsSystem() {
  const std::string standard = "Default";
  const auto version = VariableManager::GetVariable(ABTestPredefinedVariable::ProgressionSystemVersion, standard);
  _runningGoalSystem = version == standard ? EnumGoalsSystem::oldGoalsSystem : EnumGoalsSystem::newGoalsSystem;
  engine::Preferences::Set(kChosen, std::string(Name(_runningGoalSystem)));
}
bool GoalsSystemManager::CheckOnActivateSystem(EnumGoalSystemType goalSystemType) const {
  const bool isNew = goalSystemType == EnumGoalSystemType::progressionSystem;
  return _runningGoalSystem == (isNew ? EnumGoalsSystem::newGoalsSystem : EnumGoalsSystem::oldGoalsSystem);
}
void GoalsSystemManager::CheckOnActivateGoalSystem(GoalsSystem& goalSystem) {
  if (CheckOnActivateSystem(goalSystem.SystemType()))
    goalSystem.Activate();
  else
    _goalSystems.emplace_back(goalSystem);
}
void GoalsSystemManager::CheckOnWaitingToActivate() {
  for (auto& system : std::exchange(_goalSystems, {}))
    if (system && CheckOnActivateSystem(system->SystemType())) system->Activate();
}
}
