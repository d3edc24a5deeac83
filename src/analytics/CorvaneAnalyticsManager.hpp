#pragma once
#include "app/Service.hpp"
#include "base/archive.hpp"
#include "base/event.hpp"

namespace cribbage {
struct StorePurchase;
ENUMERATION(SessionStartType, Launch, Resume)

// Starts the cloud SDK, logs the installation in and hands it the maker's own events.
class CorvaneAnalyticsManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static void LogEvent(const std::string& eventName, const Json& parameters = {});
  static void LogSessionStart(SessionStartType type);
  static void AddVariableDataLog();  // to the console's page of services

 private:
  void Attributed(const Json& conversionData);
  void PauseChanged(bool paused);
  void Purchased(const StorePurchase& purchase);
  bool hasPaused = false;
  double timeAtLastUpdate = 0;
  Subscription attributed;
};
}
