#include "services/notification_scheduler.hpp"

#include "engine/routine.hpp"

namespace services {
NotificationScheduler& TheNotificationScheduler() {
  static auto& scheduler = *new NotificationScheduler;
  return scheduler;
}

void NotificationScheduler::RegisterChannel(NotificationChannel channel) {
  std::erase_if(channels, [&](auto& known) { return known.identifier == channel.identifier; });
  channels.push_back(std::move(channel));
}

struct FireLoop {
  static engine::Routine Run(NotificationScheduler* scheduler) {
    while (!scheduler->scheduled.empty()) {
      co_await engine::RealSeconds(1);
      scheduler->FireDue();
    }
    scheduler->watching = false;
  }
};

int NotificationScheduler::Send(ScheduledNotification notification, std::optional<int> id) {
  notification.id = id.value_or(nextId++);
  std::erase_if(scheduled, [&](auto& known) { return known.id == notification.id; });
  scheduled.push_back(notification);
  if (!std::exchange(watching, true)) engine::SharedHost().StartRoutine(FireLoop::Run(this));
  return notification.id;
}

void NotificationScheduler::FireDue() {
  const auto now = engine::TheClock().LocalNow();
  const auto due = std::stable_partition(scheduled.begin(), scheduled.end(), [&](auto& n) { return n.fireTime > now; });
  const std::vector<ScheduledNotification> firing(due, scheduled.end());
  scheduled.erase(due, scheduled.end());
  for (auto& notification : firing) {
    base::LogInfo("Notification: {}: {}", notification.title, notification.text);
    fired.Raise(notification);
  }
}
}
