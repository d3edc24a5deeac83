#include "analytics/AnalyticsManager.hpp"

#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "analytics/trackers/GameScoreDiffAnalytics.hpp"
#include "app/Singletons.hpp"
#include "progression/FacebookManager.hpp"

namespace cribbage {
// FIXME: listens to goals, power-ups and ads when they are built.
engine::Task<> AnalyticsManager::Initialize() {
  RecordLaunchEvent();
  CoroutineHelper::Instance().StartRoutine(RecordLaunchConnection());
  facebookLogin = FacebookManager::OnLoginCompleted.Subscribe(
      [](auto& user) { FacebookManager_OnLoginCompleted(user.id, user.email); });
  static GameScoreDiffAnalytics scoreDifferences;
  DynamicStatisticsTrackingManager::Observe();
  return engine::Finished();
}
}
