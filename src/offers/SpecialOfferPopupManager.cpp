#include "offers/SpecialOfferPopupManager.hpp"

#include "app/NotificationManager.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "offers/OfferDataExtractor.hpp"
#include "offers/SpecialOfferManagerV2.hpp"
#include "offers/TimedSpecialOfferPopup.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/ui/DifficultyUnlockedDialog.hpp"

namespace cribbage {
SpecialOfferPopupManager::SpecialOfferPopupManager() {
  NotificationManager::AddObserver(this, OfferNotifications::OfferCreatedNotification, [this](const Notification& n) {
    if (const auto* offer = n.Data<ItemInstance>()) CheckForShowFulscreen(*offer);
  });
  NotificationManager::AddObserver(this, DifficultyUnlockedDialog::DifficultyUnlockedDialogDismiss,
                                   &SpecialOfferPopupManager::ShowDUSFullScreenPopup);
}
void SpecialOfferPopupManager::CheckForShowFulscreen(const ItemInstance& offer) {
  if (offer.CustomData.contains("offerType") &&
      RevampedInstanceCustomData::Parse(offer.CustomData).offerType == EnumGrandOfferType::DUS &&
      ActiveOfferProvider::CheckLocalOfferInstanceID(offer.ItemInstanceId))
    dusOffer = offer;
}
void SpecialOfferPopupManager::ShowDUSFullScreenPopup() {
  const auto offer = std::exchange(dusOffer, {});
  if (!offer || !ActiveOfferProvider::CheckLocalOfferInstanceID(offer->ItemInstanceId)) return;
  const auto extra = RevampedInstanceExtraData::Parse(RevampedInstanceCustomData::Parse(offer->CustomData).extraData);
  if (!extra || extra->difficulty != LeagueManager::CurrentDifficulty()) return;
  const auto popup = New<TimedSpecialOfferPopup>(*offer);
  popup->unasked = Purpose::Sale;
  PopupManager::ShowPopup(popup, false);
}
}
