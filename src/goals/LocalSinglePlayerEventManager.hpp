#pragma once
#include "app/PlayFabSessions.hpp"
#include "app/Singletons.hpp"
#include "goals/ReEngageEventsNotificationManager.hpp"

namespace cribbage {
// Thanks players who come often, and those who come back, with an event that the back end draws. Off while the cloud
// names no table of events.
class LocalSinglePlayerEventManager : public SingletonComponent<LocalSinglePlayerEventManager> {
 public:
  static bool LocalSinglePlayerEventsAvailable() { return !DropTableConfigId().empty(); }
  static engine::Utc LastActivityDateTime() { return PlayFabSessions::LastSession(); }
  static std::string DropTableConfigId();
  static int ActiveDaysCount();  // towards the current aim
  static int CurrentActivityDelayIndex();
  static int CurrentActivityDelay();  // the aim, in days

 private:
  void AfterCreate() override;
  void FollowLogins();
  engine::Routine AwaitVariables();
  void Initialize();
  static void IncrementActivityCounterIfNeeded();
  void CheckInactiveDaysReward();
  void CheckActiveDaysReward();
  static void GrantEvent(bool isEngage);
  void SetupNextActivityReward();
  void ResetActivityCounters();
  void ScheduleReEngageNotificationsIfNeeded();
  ActivityDaysConfiguration _activeDaysConfiguration, _inactiveDaysConfiguration;
  int _minLevel = 0;
  base::Subscription login;
};
}
