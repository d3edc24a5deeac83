#pragma once
#include <functional>

#include "app/Singletons.hpp"
#include "base/event.hpp"
#include "engine/time.hpp"

namespace cribbage {
// What a feature wants to remind the player of later; equal identifiers are the same reminder.
class ILocalPushNotifierObject : public Counted {
 public:
  virtual std::string Title() const = 0;
  virtual std::string Message() const = 0;
  virtual std::string Ticker() const { return {}; }  // shown in the debug log only
  virtual engine::Utc ScheduledDate() const = 0;
  virtual std::string NotificationID() const = 0;
};

class LocalPushNotification;

// Hands reminders to the phone while the game is in the background, and takes them back when it returns.
class LocalNotificationManager : public engine::Component {
 public:
  using Item = Ptr<ILocalPushNotifierObject>;
  static LocalNotificationManager* SharedManager();
  static void AddNotificationObject(Item item);  // one that is due already is removed instead
  static void RemoveNotificationObject(const Item& item);
  static void ManualUpdateLocalPushNotifications();
  static void Register(std::function<void(bool)> callback);  // tells whether he will get them
  static bool IsRegistered();
  static std::string DeviceToken();

 private:
  void Created() override;
  void Destroyed() override;
  void Paused(bool background) override;
  void RegisterNotifications();
};

// The reminders as text, for the debug console.
class LocalNotificationLogManager : public SingleToneClass<LocalNotificationLogManager> {
 public:
  Event<> updateLogListener;
  void ResetLog() { messages = "CLEAN"; }
  void AddNotificationByList(engine::Local time, const ILocalPushNotifierObject& item);
  void NotificationsWereUpdated();
  const std::string& GetLogText() const { return messages; }

 private:
  std::string messages;
};
}
