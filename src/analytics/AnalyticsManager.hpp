/*
 * Joins one base class for each group of events into a single service, so that a caller can reach
 * an event through AnalyticsManager whichever header declares it. The class itself adds only the
 * start, which ties some of these events to their sources.
 */
#pragma once
#include "analytics/events/AdEvents.hpp"
#include "analytics/events/GameEvents.hpp"
#include "analytics/events/GoalEvents.hpp"
#include "analytics/events/LaunchEvents.hpp"
#include "analytics/events/LoginEvents.hpp"
#include "analytics/events/OfferEvents.hpp"
#include "analytics/events/OnlineEvents.hpp"
#include "analytics/events/ProgressionEvents.hpp"
#include "analytics/events/StoreEvents.hpp"
#include "analytics/events/TournamentEvents.hpp"
#include "analytics/events/TutorialEvents.hpp"
#include "app/AnalyticsSystem.hpp"
#include "app/Service.hpp"

namespace cribbage {
// Tells what players do. Every feature reports here, in the headers above; who gets which event is decided in
// `providers`.
class AnalyticsManager : public IInitializableService,
                         public AnalyticsSystem,
                         public LaunchEvents,
                         public LoginEvents,
                         public TutorialEvents,
                         public GameEvents,
                         public ProgressionEvents,
                         public GoalEvents,
                         public AdEvents,
                         public StoreEvents,
                         public OfferEvents,
                         public TournamentEvents,
                         public OnlineEvents {
 public:
  engine::Task<> Initialize() override;

 private:
  // Called by Initialize before the launch is recorded.
  void ObserveGoals();
  // Filled by Initialize, for the two sources that report through events of their own and not
  // through NotificationManager.
  Subscription powerupUsed, facebookLogin;
};
}
