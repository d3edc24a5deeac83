#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/event.hpp"
#include "engine/time.hpp"

// Stands in for the phone's notification centre: keeps what is scheduled, and fires it while the game runs.
namespace services {
struct NotificationChannel {
  std::string identifier, name, description;
  bool highImportance = true, bypassesDoNotDisturb = false, showsBadge = false, lights = true, vibration = true;
};
struct ScheduledNotification {
  std::string title, text, smallIcon, channel;
  engine::Local fireTime;
  int id = 0;
};

class NotificationScheduler {
 public:
  void RegisterChannel(NotificationChannel channel);
  // An equal id replaces the earlier one; without an id it gets one of its own.
  int Send(ScheduledNotification notification, std::optional<int> id);
  void CancelAll() { scheduled.clear(); }
  const std::vector<ScheduledNotification>& Scheduled() const { return scheduled; }
  const std::vector<NotificationChannel>& Channels() const { return channels; }
  base::Event<ScheduledNotification> fired;

 private:
  void FireDue();
  std::vector<NotificationChannel> channels;
  std::vector<ScheduledNotification> scheduled;
  int nextId = 1;
  bool watching = false;
  friend struct FireLoop;
};
NotificationScheduler& TheNotificationScheduler();
}
