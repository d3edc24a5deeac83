#pragma once
#include "app/Service.hpp"
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(SessionStartType, Launch, Resume)

// Starts the cloud SDK, logs the installation in and hands it the maker's own events.
// FIXME: install attribution and purchases are reported when attribution and the store are built.
class CorvaneAnalyticsManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static void LogEvent(const std::string& eventName, const Json& parameters = {});
  static void LogSessionStart(SessionStartType type);

 private:
  void PauseChanged(bool paused);
  bool hasPaused = false;
  double timeAtLastUpdate = 0;
};
}
