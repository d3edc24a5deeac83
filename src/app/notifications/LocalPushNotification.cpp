#include "app/notifications/LocalPushNotification.hpp"

#include "app/SystemInfoManager.hpp"
#include "services/notification_scheduler.hpp"

namespace cribbage {
void LocalPushNotification::CreateNotification(engine::Local, const std::string& title, const std::string&,
                                               const std::string&) {
  LogInfo("CreatingNotfication: {}", title);
}
void LocalPushNotification::ClearNotifications() { LogInfo("Clearing Notfications"); }

namespace {
class AndroidNotification : public LocalPushNotification {
 public:
  AndroidNotification() {
    services::TheNotificationScheduler().RegisterChannel(
        {.identifier = "default", .name = "Notifications", .description = "Game notifications"});
  }
  void CreateNotification(engine::Local scheduledDate, const std::string& title, const std::string& message,
                          const std::string& id) override {
    LogWarning("CreatingNotification: {}", title);
    std::optional<int> number;
    if (!id.empty()) number = int(std::hash<std::string>()(id) & 0x7fffffff);
    services::TheNotificationScheduler().Send(
        {.title = title, .text = message, .smallIcon = "notification", .channel = "default", .fireTime = scheduledDate},
        number);
  }
  void ClearNotifications() override {
    LogWarning("Clearing Notifications");
    services::TheNotificationScheduler().CancelAll();
  }
  bool IsRegistered() const override { return true; }
};
}

std::unique_ptr<LocalPushNotification> LocalPushNotification::ForThisPlatform() {
  if (SystemInfoManager::IsBuildAndroid()) return std::make_unique<AndroidNotification>();
  return std::make_unique<LocalPushNotification>();
}
}
