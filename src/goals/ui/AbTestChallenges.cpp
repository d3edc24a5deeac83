#include "goals/ui/AbTestChallenges.hpp"

#include "app/DailyCount.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
void AbTestChallenges::SetupVariables() {
  WatchAdsToCompleteLimit = VariableManager::Int(ABTestPredefinedVariable::WatchAdsToCompleteLimit);
  WatchAdsToAddCoinsLimit = VariableManager::Int(ABTestPredefinedVariable::WatchAdsToAddCoinsLimit);
}
static DailyCount completed{"WatchAdsToCompleteCount"}, withCoins{"WatchAdsToAddCoins"};
bool AbTestChallenges::IsAdsToCompleteLimitReached() const { return completed.Today() >= WatchAdsToCompleteLimit; }
bool AbTestChallenges::IsAdsToAddCoinsLimitReached() const { return withCoins.Today() >= WatchAdsToAddCoinsLimit; }
void AbTestChallenges::IncrementWatchAdsToCompleteCount() { completed.Add(); }
void AbTestChallenges::IncrementWatchAdsToAddCoinsCount() { withCoins.Add(); }
}
