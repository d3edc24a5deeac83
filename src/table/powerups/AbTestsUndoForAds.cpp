#include "table/powerups/AbTestsUndoForAds.hpp"

#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "engine/time.hpp"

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

// In ticks of 100 ns since the year 1.
static int64_t Ticks(engine::Local moment) {
  constexpr auto kYear1 = std::chrono::days(719162);
  return std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>(
             moment.time_since_epoch() + kYear1)
      .count();
}
static void SaveMoment() {
  Preferences::Set(AbTestsUndoForAds::WATCH_ADS_FOR_UNDO_SAVED_UPDATE_DAY,
                   std::to_string(Ticks(engine::TheClock().LocalNow())));
}
bool AbTestsUndoForAds::UpdatedInCurrentDay() {
  constexpr int64_t kTicksADay = 864'000'000'000;
  const auto saved = Preferences::Text(WATCH_ADS_FOR_UNDO_SAVED_UPDATE_DAY);
  if (saved.empty()) return SaveMoment(), true;
  return std::strtoll(saved.c_str(), nullptr, 10) / kTicksADay == Ticks(engine::TheClock().LocalNow()) / kTicksADay;
}
void AbTestsUndoForAds::ResetProgressIfNotUpdated() {
  if (UpdatedInCurrentDay()) return;
  Preferences::Set(WATCH_ADS_TO_GET_UNDO_COUNT, 0);
  SaveMoment();
}
}
