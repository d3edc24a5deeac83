#pragma once
#include "app/notifications/LocalNotificationManager.hpp"

namespace cribbage {
// Invites the player back to the wheel.
class SpinWheelNotifications : public ILocalPushNotifierObject {
 public:
  static Ptr<SpinWheelNotifications> Create(engine::Utc scheduleTime);
  std::string Title() const override { return title; }
  std::string Message() const override { return message; }
  engine::Utc ScheduledDate() const override { return date; }
  std::string NotificationID() const override { return "Spin Wheel"; }

  std::string title, message;
  engine::Utc date;
};
}
