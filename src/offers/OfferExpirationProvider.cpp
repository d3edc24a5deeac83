#include "offers/OfferExpirationProvider.hpp"

#include "app/NotificationManager.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "offers/OfferDataExtractor.hpp"
#include "offers/SaleExpireNotification.hpp"
#include "offers/SpecialOfferManagerV2.hpp"

namespace cribbage {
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
