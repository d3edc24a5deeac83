#include "goals/ui/AbTestChallenges.hpp"

#include "app/utils/LocalTicks.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

void AbTestChallenges::SetupVariables() {
  WatchAdsToCompleteLimit = VariableManager::Int(ABTestPredefinedVariable::WatchAdsToCompleteLimit);
  WatchAdsToAddCoinsLimit = VariableManager::Int(ABTestPredefinedVariable::WatchAdsToAddCoinsLimit);
}
bool AbTestChallenges::UpdatedInCurrentDay() {
  const auto saved = Preferences::Text(SAVED_UPDATE_DAY);
  if (saved.empty()) Preferences::Set(SAVED_UPDATE_DAY, LocalTicks::Now());
  return saved.empty() || LocalTicks::AreOfToday(saved);
}
void AbTestChallenges::ResetProgressIfNotUpdated() {
  if (UpdatedInCurrentDay()) return;
  for (auto* count : {COMPLETE_COUNT, ADD_COINS_COUNT}) Preferences::Set(count, 0);
  Preferences::Set(SAVED_UPDATE_DAY, LocalTicks::Now());
}

static int CountOfToday(const char* name) {
  AbTestChallenges::ResetProgressIfNotUpdated();
  return Preferences::Int(name);
}
bool AbTestChallenges::IsAdsToCompleteLimitReached() const {
  return CountOfToday(COMPLETE_COUNT) >= WatchAdsToCompleteLimit;
}
bool AbTestChallenges::IsAdsToAddCoinsLimitReached() const {
  return CountOfToday(ADD_COINS_COUNT) >= WatchAdsToAddCoinsLimit;
}
static void Increment(const char* name) { Preferences::Set(name, Preferences::Int(name) + 1); }
void AbTestChallenges::IncrementWatchAdsToCompleteCount() { Increment(COMPLETE_COUNT); }
void AbTestChallenges::IncrementWatchAdsToAddCoinsCount() { Increment(ADD_COINS_COUNT); }
}
