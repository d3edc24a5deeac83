/*
 * Passes two start arguments on to LocalAnalytics: a link to open, and a fault to stage in a
 * service.
 */
#include "app/StartArguments.hpp"
#include "services/analytics/local_analytics.hpp"

namespace cribbage {
START_ARGUMENT(link, "--link URL", "opens the game with an invitation") { services::LocalAnalytics::Open(value); }
START_ARGUMENT(ill, "--ill SERVICE:FAULT", "Facebook, AppsFlyer, DeltaDNA or Firebase is slow, silent or failing") {
  services::LocalAnalytics::Disturb(value);
}
}
