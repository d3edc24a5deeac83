#pragma once
#include "app/notifications/LocalNotificationManager.hpp"
#include "app/utils/TextFormat.hpp"

namespace cribbage {
// Reminds the player that an offer is about to end.
class SaleExpireNotification : public ILocalPushNotifierObject {
 public:
  SaleExpireNotification(std::string id, std::string offerName, int offsetSeconds, engine::Utc expireDate)
      : id(std::move(id)), offerName(std::move(offerName)), offset(offsetSeconds), end(expireDate) {}
  std::string Title() const override { return offerName; }
  std::string Message() const override {
    return offerName + " is expiring soon. Hurry up to get your HOT DEAL! 💸💸💸";
  }
  std::string Ticker() const override {
    return FormatText("Sale expires in {0:D2}:{1:D2}:{2:D2}!", {offset / 3600, offset / 60 % 60, offset % 60});
  }
  engine::Utc ScheduledDate() const override { return end - std::chrono::seconds(offset); }
  std::string NotificationID() const override { return "SaleExpire_" + id; }

 private:
  const std::string id, offerName;
  const int offset;
  const engine::Utc end;
};
}
