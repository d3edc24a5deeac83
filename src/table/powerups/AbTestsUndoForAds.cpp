#include "table/powerups/AbTestsUndoForAds.hpp"

#include "app/utils/LocalTicks.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

void AbTestsUndoForAds::SetupVariables() {
  UndoForAdsEnable = VariableManager::Bool(ABTestPredefinedVariable::UndoForAdsEnable);
  UndoForAdsCount = VariableManager::Int(ABTestPredefinedVariable::UndoForAdsCount);
  UndoForAdsDayLimit = VariableManager::Int(ABTestPredefinedVariable::UndoForAdsDayLimit);
}
bool AbTestsUndoForAds::IsUndoForAdsLimitReached() const {
  ResetProgressIfNotUpdated();
  return Preferences::Int(WATCH_ADS_TO_GET_UNDO_COUNT) >= UndoForAdsDayLimit;
}
void AbTestsUndoForAds::IncrementUndoForAdsCount() const {
  Preferences::Set(WATCH_ADS_TO_GET_UNDO_COUNT, Preferences::Int(WATCH_ADS_TO_GET_UNDO_COUNT) + 1);
}

static void SaveMoment() {
  Preferences::Set(AbTestsUndoForAds::WATCH_ADS_FOR_UNDO_SAVED_UPDATE_DAY, LocalTicks::Now());
}
bool AbTestsUndoForAds::UpdatedInCurrentDay() {
  const auto saved = Preferences::Text(WATCH_ADS_FOR_UNDO_SAVED_UPDATE_DAY);
  if (saved.empty()) return SaveMoment(), true;
  return LocalTicks::AreOfToday(saved);
}
void AbTestsUndoForAds::ResetProgressIfNotUpdated() {
  if (UpdatedInCurrentDay()) return;
  Preferences::Set(WATCH_ADS_TO_GET_UNDO_COUNT, 0);
  SaveMoment();
}
}
