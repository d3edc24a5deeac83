#include "analytics/FirebaseManager.hpp"

#include "engine/template.hpp"

namespace cribbage {
REGISTER(FirebaseManager)
using services::FirebaseStatus;

void FirebaseManager::FirstFrame() { StartRoutine(Start()); }

static engine::Task<std::string> CheckDependencies() {
  try {
    const auto status = co_await services::TheFirebase().CheckAndFixDependencies();
    co_return status == FirebaseStatus::Available ? "" : std::string(Name(status));
  } catch (const std::exception& error) {
    co_return error.what();
  }
}
engine::Routine FirebaseManager::Start() {
  const auto problem = co_await CheckDependencies();
  _disabled = !problem.empty();
  if (_disabled)
    LogWarning("Filed to initialize Firebase dependencies: {}", problem);
  else
    services::TheFirebase().SetAnalyticsCollectionEnabled(true);
  _initialized = true;
  for (auto& [eventName, parameters] : std::exchange(held, {}))
    Guarded("a Firebase event", [&, &name = eventName, &all = parameters] { LogEvent(name, all); });
}

void FirebaseManager::LogEvent(const std::string& eventName, const Parameters& parameters) {
  if (!_initialized) return void(held.emplace_back(eventName, parameters));
  if (_disabled) return LogWarning("Firebase failed to initialize. Skipping LogEvent");
  services::TheFirebase().LogEvent(eventName, parameters);
}
}
