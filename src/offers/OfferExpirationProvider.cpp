#include "offers/OfferExpirationProvider.hpp"

#include "app/NotificationManager.hpp"
#include "app/notifications/LocalNotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "offers/OfferDataExtractor.hpp"
#include "offers/SpecialOfferManagerV2.hpp"

namespace cribbage {
namespace {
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

OfferExpirationProvider::OfferExpirationProvider() {
  using Names = OfferNotifications;
  NotificationManager::AddObserver(this, Names::OfferCreatedNotification, [](const Notification& n) {
    if (const auto* offer = n.Data<ItemInstance>()) ScheduleNotificationForOffer(*offer);
  });
  // Nobody is told to hurry for what he has bought.
  NotificationManager::AddObserver(this, Names::OfferExpiredNotification, [](const Notification& n) {
    if (const auto* id = n.Data<std::string>())
      LocalNotificationManager::RemoveNotificationObject(New<SaleExpireNotification>(*id, "", 0, engine::Utc()));
  });
  NotificationManager::AddObserver(this, Names::OffersUpdatedNotification, [] {
    for (auto& offer : SpecialOfferManagerV2::ActiveOffers()) ScheduleNotificationForOffer(offer);
  });
}
void OfferExpirationProvider::ScheduleNotificationForOffer(const ItemInstance& offer) {
  const int offset = VariableManager::Int(ABTestPredefinedVariable::SaleExpireNotification);
  if (offset <= 0) return;
  OfferDataExtractor data(offer);
  const auto end = data.Extract() ? data.GetExpireTimeUTC() : std::nullopt;
  if (end)
    LocalNotificationManager::AddNotificationObject(
        New<SaleExpireNotification>(offer.ItemInstanceId, data.GetTitleLabelText(), offset, *end));
}
}
