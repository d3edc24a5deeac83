/*
 * Sets up a small offer view on its first frame: a tap opens the offer's dialog, the countdown
 * runs to the offer's end, and the expiry notification for this item destroys the view. The
 * picture component reads the item from the SpecialOfferPopper of its own owner, so both belong on
 * one object.
 */
#include "offers/ui/SpecialOfferPopper.hpp"

#include "app/NotificationManager.hpp"
#include "offers/ActiveOfferProvider.hpp"
#include "offers/SpecialOfferManagerV2.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"
#include "offers/ui/SalePictures.hpp"

namespace cribbage {
REGISTER(SpecialOfferPopper)
REGISTER(PopperDataUIAttacher)

void SpecialOfferPopper::FirstFrame() {
  Owner().Get<Tap>()->clicked = [this] { TimedSpecialOfferDialog::Show(location, item, {}); };
  OfferDataExtractor data(item);
  const bool isRevamped = ActiveOfferProvider::CheckForRevampedSaleOfferClass(item) && data.Extract();
  // The extractor's expiry counts only after a successful Extract; otherwise the item's own does.
  // Either may be empty, and then the countdown is hidden.
  const auto end = isRevamped ? data.GetExpireTimeUTC() : item.Expiration;
  countdownTimer->Owner().SetActive(end.has_value());
  if (end) countdownTimer->SetTimeRemaining(*end - engine::TheClock().UtcNow());
  NotificationManager::AddObserver(this, OfferNotifications::OfferExpiredNotification, [this](const Notification& n) {
    if (const auto* id = n.Data<std::string>(); id && *id == item.ItemInstanceId) Owner().Destroy();
  });
}

void PopperDataUIAttacher::FirstFrame() {
  // Kept as a member so that the callback can still use it if it runs after this method has
  // returned.
  extractor = std::make_unique<OfferDataExtractor>(Owner().Get<SpecialOfferPopper>()->item);
  extractor->Extract([this] {
    ShowSalePicture(baseImage, SaleSprite(extractor->GetPopperSpriteId()));
    ShowPortrait(*extractor, avatarImage, frameImage);
  });
}
}
