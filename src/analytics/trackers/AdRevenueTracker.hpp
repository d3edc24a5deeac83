#pragma once
#include "app/NotificationManager.hpp"
#include "base/money.hpp"

namespace cribbage {
// One paid impression, as the ad network tells it.
struct AdRevenue {
  std::string adFormat, networkName, adUnitId;  // formats: "REWARDED", "INTER", "BANNER"
  Money revenue;                                // in dollars
};

// Reports each impression, and when the player has brought in certain sums.
class AdRevenueTracker : public engine::Living {
 public:
  static constexpr NotificationName AdRevenueNotification{"AdRevenue"};  // posted after the statistics counted it
  static void StartTracking();

 private:
  void Track(const AdRevenue* impression);
};
}
