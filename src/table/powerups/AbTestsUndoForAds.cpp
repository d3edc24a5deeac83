#include "table/powerups/AbTestsUndoForAds.hpp"

#include "app/DailyCount.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
void AbTestsUndoForAds::SetupVariables() {
  UndoForAdsEnable = VariableManager::Bool(ABTestPredefinedVariable::UndoForAdsEnable);
  UndoForAdsCount = VariableManager::Int(ABTestPredefinedVariable::UndoForAdsCount);
  UndoForAdsDayLimit = VariableManager::Int(ABTestPredefinedVariable::UndoForAdsDayLimit);
}
static DailyCount videos{"WatchAdsToGetUndoCount"};
bool AbTestsUndoForAds::IsUndoForAdsLimitReached() const { return videos.Today() >= UndoForAdsDayLimit; }
void AbTestsUndoForAds::IncrementUndoForAdsCount() const { videos.Add(); }
}
