#include "goals/slots/FTUEProgressionSystemController.hpp"

#include "app/PlayerRecord.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
using Ftue = FTUEProgressionSystemController;
static PlayerRecord<int> ftueStep{"ps:ftue:", -1};
static PlayerRecord<bool> ftueMedal{"ps:ftueMedal"};  // waits to be collected
static const std::vector<GoalDefinition>& FtueGoals() { return *PlayFabManager::TitleData().ftueGoals; }

void Ftue::InitFTUEProgressionSystemController(bool reset) {
  constexpr int kKnowsTheGame = 2;
  if (*ftueStep >= 0 && !reset) return;
  ftueStep.Set(LevelManager::level() >= kKnowsTheGame ? int(FtueGoals().size()) : 0);
  ftueMedal.Set(false);
}
bool Ftue::IsFTUEPassed() { return *ftueStep >= int(FtueGoals().size()); }
bool Ftue::FakeFTUEGoalIsPassed() { return *ftueStep > 0; }
bool Ftue::NeedToGiveFTUEReward() { return *ftueMedal; }
void Ftue::RewardWasGiven() { ftueMedal.Set(false); }

const GoalDefinition* Ftue::CheckOnFTUEGoal(int goalIndex) {
  return goalIndex == 0 && !IsFTUEPassed() ? &FtueGoals()[size_t(std::max(0, *ftueStep))] : nullptr;
}
void Ftue::CheckOnPassFTUE(const IGoalProgressionData& goal) {
  if (IsFTUEPassed() || CheckOnFTUEGoal(0)->ID != goal.GoalID()) return;
  ftueMedal.Set(*ftueStep <= 0);
  ftueStep.Set(*ftueStep + 1);
}
bool Ftue::IsFirstFTUEStep(const IGoalProgressionData& goal) {
  return !FtueGoals().empty() && FtueGoals().front().ID == goal.GoalID();
}
bool Ftue::CheckOnActivateProgress(const IGoalProgressionData& goal) {
  return FakeFTUEGoalIsPassed() || IsFirstFTUEStep(goal);
}
void Ftue::RunTutorialForDebug() { ftueStep.Set(0); }
}
