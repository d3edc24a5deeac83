#include "analytics/CorvaneAnalyticsManager.hpp"

#include "app/AppController.hpp"
#include "app/EnvironmentManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "cloud/sdk/ZentoCloudSDKManager.hpp"

namespace cribbage {
engine::Task<> CorvaneAnalyticsManager::Initialize() {
  const bool useDevEnvironment = EnvironmentManager::GetBackendEnvironment() == BackendEnvironment::Dev;
  auto& cloud = ZentoCloudSDKManager::Initialize(useDevEnvironment, AppController::IsDebug());
  NotificationManager::AddObserver(this, Notifications::ApplicationPauseState, [this](const Notification& note) {
    if (const bool* paused = note.Data<bool>()) PauseChanged(*paused);
  });
  co_await cloud.Login();
  LogSessionStart(SessionStartType::Launch);
}

void CorvaneAnalyticsManager::PauseChanged(bool paused) {
  const double now = engine::TheClock().SinceStart();
  if (!paused && hasPaused && now - timeAtLastUpdate > 300) LogSessionStart(SessionStartType::Resume);
  hasPaused = paused;
  timeAtLastUpdate = now;
}
void CorvaneAnalyticsManager::LogSessionStart(SessionStartType type) {
  LogEvent("SessionStart", {{"SessionType", Name(type)}});
}
void CorvaneAnalyticsManager::LogEvent(const std::string& eventName, const Json& parameters) {
  AnalyticsService::LogEvent(eventName, parameters);
}
}
