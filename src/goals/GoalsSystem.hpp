#pragma once
#include "app/Service.hpp"
#include "app/Singletons.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(EnumGoalSystemType, challanges, dailyGoals, progressionSystem, temporaryGoals)
ENUMERATION(EnumGoalsSystem, none, oldGoalsSystem, newGoalsSystem)

// One of the services that give players something to do. It works only once its generation has been chosen.
class GoalsSystem : public IInitializableService {
 public:
  bool IsActivated = false;
  engine::Task<> Initialize() final;
  void Activate();
  virtual EnumGoalSystemType SystemType() const = 0;

 protected:
  virtual void InitSharedManager() = 0;
  virtual void ActivateGoalSystem() = 0;
};

// Decides which generation of goals runs; only one of them does.
class GoalsSystemManager : public SingleToneClass<GoalsSystemManager> {
 public:
  static constexpr auto kChosen = "gs:v:";
  GoalsSystemManager();
  EnumGoalsSystem GoalsSystemType() const { return _runningGoalSystem; }
  void CheckOnActivateGoalSystem(GoalsSystem& goalSystem);  // now, or when it is known
  bool CheckOnActivateSystem(EnumGoalSystemType goalSystemType) const;
  void CheckOnTypeOfGoalsSystem();
  void CheckOnWaitingToActivate();

 private:
  engine::Routine WaitInitExperimentData();
  std::vector<engine::Ref<GoalsSystem>> _goalSystems;
  EnumGoalsSystem _runningGoalSystem{};
};
}
