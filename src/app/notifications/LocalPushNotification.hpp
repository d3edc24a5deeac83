#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/time.hpp"

namespace cribbage {
// How the running platform notifies; this base only logs.
class LocalPushNotification {
 public:
  static std::unique_ptr<LocalPushNotification> ForThisPlatform();
  virtual ~LocalPushNotification() = default;
  virtual void CreateNotification(engine::Local scheduledDate, const std::string& title, const std::string& message,
                                  const std::string& id);
  virtual void ClearNotifications();
  virtual void Register(std::function<void(bool)> callback) { callback(IsRegistered()); }
  virtual void ReRegister() {}
  virtual bool IsRegistered() const { return false; }
  virtual std::string DeviceToken() const { return {}; }
};
}
