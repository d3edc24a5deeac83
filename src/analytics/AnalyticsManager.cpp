/*
 * Connects the game's notifications and manager callbacks to the event functions that
 * AnalyticsManager inherits. Initialize sets up the observers, reports the launch and starts the
 * trackers, without waiting for any of it to end.
 */
#include "analytics/AnalyticsManager.hpp"

#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "analytics/trackers/AdRevenueTracker.hpp"
#include "analytics/trackers/GameScoreDiffAnalytics.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/Singletons.hpp"
#include "goals/ActiveChallenge.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
engine::Task<> AnalyticsManager::Initialize() {
  ObserveGoals();
  RecordLaunchEvent();
  // Runs as a routine of its own, so the start of the game doesn't wait for it.
  CoroutineHelper::Instance().StartRoutine(RecordLaunchConnection());
  powerupUsed = PowerupManager::OnPowerupUsed.Subscribe(&PowerupManager_OnPowerupUsed);
  facebookLogin = FacebookManager::OnLoginCompleted.Subscribe(
      [](auto& user) { FacebookManager_OnLoginCompleted(user.id, user.email); });
  // Static, so it is built on the first call and stays until the program ends; nothing else refers
  // to it.
  static GameScoreDiffAnalytics scoreDifferences;
  AdRevenueTracker::StartTracking();
  DynamicStatisticsTrackingManager::Observe();
  // The task is finished already: whoever awaits it goes on at once.
  return engine::Finished();
}

void AnalyticsManager::ObserveGoals() {
  using Note = const Notification&;
  // The challenge travels as the sender of the notification, so it is taken from there; the goal
  // events below are registered directly as handlers.
  NotificationManager::AddObserver(this, Notifications::ChallengeStarted,
                                   [](Note note) { Log_Challenges_Started(note.sender.As<ActiveChallenge>()); });
  NotificationManager::AddObserver(this, Notifications::ChallengeCompleted,
                                   [](Note note) { Log_Challenges_Completed(note.sender.As<ActiveChallenge>()); });
  NotificationManager::AddObserver(this, Notifications::DailyGoalStarted, &Log_DailyGoalStarted);
  NotificationManager::AddObserver(this, Notifications::DailyGoalCompleted, &Log_DailyGoalCompleted);
  NotificationManager::AddObserver(this, Notifications::DailyGoalExpired, &Log_DailyGoalExpired);
  NotificationManager::AddObserver(this, Notifications::TemporaryGoalCompleted, &Log_TemporaryGoalCompleted);
  NotificationManager::AddObserver(this, Notifications::TemporaryGoalExpired, &Log_TemporaryGoalExpired);
}
}
