#include "app/SessionManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayFabSessions.hpp"
#include "app/StorageManager.hpp"
#include "app/SystemInfoManager.hpp"

namespace cribbage {
engine::Ref<SessionManager> SessionManager::sharedManager;

engine::Task<> SessionManager::Initialize() {
  sharedManager = this;
  if (StorageManager::IsReady())
    Start();
  else
    NotificationManager::AddObserver(this, StorageManager::INITIALIZED_NOTIFICATION, [this] {
      Start();
      NotificationManager::RemoveObserver(this, StorageManager::INITIALIZED_NOTIFICATION);
    });
  NotificationManager::AddObserver(this, Notifications::ApplicationPauseState, &SessionManager::ApplicationPaused);
  return engine::Finished();
}
void SessionManager::Start() {
  RecordSessionStart();
  InitializeVersionInfo();
}

int64_t SessionManager::SessionCount() { return PlayFabSessions::sessionCount(); }
bool SessionManager::IsNewVersion() { return sharedManager && sharedManager->isNewVersion; }
bool SessionManager::IsNewMajorVersion() { return sharedManager && sharedManager->isNewMajorVersion; }
bool SessionManager::IsNewMinorVersion() {
  return sharedManager && (sharedManager->isNewMajorVersion || sharedManager->isNewMinorVersion);
}
int SessionManager::GameCount() { return sharedManager ? sharedManager->gameCount : 0; }
void SessionManager::RecordGameStart() {
  if (sharedManager) ++sharedManager->gameCount;
}

void SessionManager::RecordSessionStart() {
  PlayFabSessions::RecordSession(engine::TheClock().UtcNow());
  gameCount = 0;
}

void SessionManager::ApplicationPaused(const Notification& notification) {
  const double now = engine::TheClock().SinceStart();
  const bool* paused = notification.Data<bool>();
  if (paused && *paused)
    pauseTime = now;
  else if (now - pauseTime > 300)
    RecordSessionStart();
}

void SessionManager::InitializeVersionInfo() {
  constexpr auto key = "lastLaunchVersion";
  const std::string& current = SystemInfoManager::BundleVersion();
  const Json* stored = StorageManager::LocalValue(key);
  if (SessionCount() >= 2) {
    if (!stored || !stored->is_string()) {
      isNewVersion = isNewMinorVersion = isNewMajorVersion = true;
    } else if (const auto last = stored->get<std::string>(); last != current) {
      const auto parts = [](const std::string& version, int count) {
        size_t end = 0;
        for (int i = 0; i < count && end != version.npos; ++i) end = version.find('.', end + (i > 0));
        return version.substr(0, end);
      };
      isNewVersion = true;
      isNewMajorVersion = parts(last, 1) != parts(current, 1);
      isNewMinorVersion = !isNewMajorVersion && parts(last, 2) != parts(current, 2);
    }
  }
  StorageManager::SetLocalValue(key, current);
}
}
