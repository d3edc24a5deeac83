#include "backend/PlayFabManager.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"
#include "offers/ui/RevampedSaleOffer.hpp"
#include "store/StoreManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/club/SubscriptionAnalyticsController.hpp"
#include "store/club/SubscriptionOffers.hpp"
#include "store/ui/StoreSpecialOfferButton.hpp"

// The club for less, as a special offer.
namespace cribbage {
// Full screen; the old price is the one without the sale.
class SubscriptionSaleSpecialOffer : public SpecialOfferBase {
 public:
  Ref<Button> subscribeButton, closeButton, closeButton2;
  Ref<OfferButtonPrice> offerButtonPrice;
  Ref<Label> period;
  FIELDS(SpecialOfferBase, subscribeButton, closeButton, Optional(closeButton2), offerButtonPrice, Optional(period))

 protected:
  void OnStarted() override;
  std::function<void()> OnPurchased() override;
};

// In the shop it opens the offer full screen, which says what it is.
class SubscriptionSaleStoreSpecialButton : public StoreSpecialOfferButton {
 public:
  void PurchaseProduct(const std::string& source, const std::string& trigger) override;

 protected:
  void FirstFrame() override;
};
REGISTER(SubscriptionSaleSpecialOffer)
REGISTER(SubscriptionSaleStoreSpecialButton)

void SubscriptionSaleSpecialOffer::OnStarted() {
  subscribeButton->clicked = [this] { Purchase(); };
  for (auto* button : {&closeButton, &closeButton2})
    if (*button) (*button)->clicked = [this] { Owner().GetInParents<PresentableCanvas>()->Dismiss(); };
  SubscriptionOffer::Fill(period);
  if (!offerCustomData) return;
  offerButtonPrice->SetPriceButtonData(0, offerCustomData->purchaseItem);
  offerButtonPrice->oldPriceTextLabel->text = StoreManager::PriceText(ClubSubscriptionManager::CatalogItemId());
  PlayFabManager::GetDefaultCatalogItem(offerCustomData->purchaseItem, [self = Ref(*this)](const CatalogItem* item) {
    if (self && item) self->purchaseCatalogItem = *item;
  });
}
std::function<void()> SubscriptionSaleSpecialOffer::OnPurchased() {
  return [sale = SubSaleOfferAnalytics{itemInstance, location}] {
    Post(SubscriptionAnalyticsController::SubSaleOfferConsumedNotification, sale);
  };
}

void SubscriptionSaleStoreSpecialButton::FirstFrame() {
  StoreSpecialOfferButton::FirstFrame();
  for (Tap* tap : {static_cast<Tap*>(buy.Get()), goods.Get()})
    if (tap) tap->clicked = [this] { StoreItemButton::PurchaseProduct(); };
}
void SubscriptionSaleStoreSpecialButton::PurchaseProduct(const std::string&, const std::string&) {
  TimedSpecialOfferDialog::Show("Popper", itemInstance, {});
}
}
