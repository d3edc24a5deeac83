#pragma once
#include <set>

#include "app/Singletons.hpp"
#include "app/records/StorePurchase.hpp"

namespace cribbage {
struct AnalyticsConfiguration;

// Starts the attribution service, and reports to it what campaigns are judged by. Nothing is held back for it.
class AppsFlyerManager : public SingletonComponent<AppsFlyerManager> {
 public:
  static std::string GetIdentifier();  // of this installation; empty when the service doesn't tell
  static void TrackEvent(const std::string& eventName, const Json& parameters = {});
  static int DaysSinceFirstSession();

 private:
  void FirstFrame() override;
  engine::Routine Start();
  void TrackRichEvent(const std::string& eventName, const Json& parameters);
  void OnProductPurchased(const StorePurchase& purchase);
  std::set<std::string>& SentEvents();
  void Remember(const std::string& eventName);
  void MonitorEvents();

  bool started = false;
  std::optional<std::set<std::string>> sentEvents;  // ever; loaded at first need
  std::shared_ptr<const AnalyticsConfiguration> monitorConfiguration;
};
}
