#include "goals/DailyGoalManager.hpp"

#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "app/records/TitleData.hpp"
#include "app/utils/DateUtils.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
using Settings = LocalUserSettings;

DailyGoalManager::DailyGoalManager() : GoalService(Settings::activeDailyGoal, Settings::lastActiveDailyGoal) {}

const GoalLists& DailyGoalManager::AllDailyGoals() {
  const std::string standard = "DailyGoals.Default";
  auto& data = PlayFabManager::TitleData();
  const auto table = data.dailyGoalsDefinitions->find(
      VariableManager::GetVariable(ABTestPredefinedVariable::DailyGoalsTable, standard));
  return table != data.dailyGoalsDefinitions->end() ? table->second : *data.dailyGoals;
}
std::string DailyGoalManager::DailyGoalListId() {
  const auto& own = PlayFabManager::clientConfig().dailyGoalList;
  return own.empty() ? PlayFabManager::TitleData().defaults->clientConfig.dailyGoalList : own;
}
engine::Local DailyGoalManager::NextGoalTime() const {
  return DateUtils::TomorrowAtTime(PlayFabManager::clientConfig().goalConfig.newGoalTime);
}

Ptr<ActiveDailyGoal> DailyGoalManager::NewGoal(const DailyGoal& goal, const Ptr<ActiveDailyGoal>& previous) {
  const auto made = ActiveDailyGoal::CreateActiveGoal(goal, previous);
  DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::DAILY_GOAL);
  return made;
}
void DailyGoalManager::WasCollected() { activeDailyGoal()->SendUpdatedNotification(); }
}
