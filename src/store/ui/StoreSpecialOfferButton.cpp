#include "store/ui/StoreSpecialOfferButton.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/records/CustomData.hpp"
#include "backend/PlayFabManager.hpp"
#include "services/browser.hpp"

namespace cribbage {
REGISTER(StoreSpecialOfferButton)
REGISTER(UrllOfferButton)

void StoreSpecialOfferButton::FirstFrame() {
  NotificationManager::AddObserver(this, PlayFabManager::OfferConsumedNotification, [this](const Notification& n) {
    const auto* consumed = n.Data<ItemInstance>();
    if (consumed && consumed->ItemId == itemInstance.ItemId) Owner().Destroy();
  });
  if (itemInstance.Expiration && countdownTimer)
    countdownTimer->SetTimeRemaining(*itemInstance.Expiration - engine::TheClock().UtcNow());
  const auto* offer = PlayFabManager::CatalogItemForOffer(itemInstance);
  if (!offer) return;
  for (auto* label : {&titleLabel, &titleLabelPro})
    if (*label) (*label)->text = offer->DisplayName;
  if (descriptionLabel)
    descriptionLabel->text =
        splitDescriptionText ? offer->Description.substr(0, offer->Description.find('\n')) : offer->Description;
  const auto data = OfferCustomData::Parse(offer->CustomData).value_or(OfferCustomData());
  PlayFabManager::GetDefaultCatalogItem(data.purchaseItem, [self = Ref(*this), data](const CatalogItem* item) {
    if (!self || !item) return;
    self->catalogItem = *item;
    for (auto& line : self->bundleItems) line->UpdateQuantity(*item);
    if (self->bonusLabel) self->bonusLabel->UpdateBonusLabel(data);
    self->StoreItemButton::FirstFrame();
  });
}
void StoreSpecialOfferButton::OnPurchased() {
  AnalyticsManager::LogOfferPurchased(source, itemInstance);
  StoreItemButton::OnPurchased();
}

void UrllOfferButton::FirstFrame() {
  StoreItemButton::FirstFrame();
  const auto* offer = PlayFabManager::CatalogItemForOffer(itemInstance);
  const auto data = offer ? OfferCustomData::Parse(offer->CustomData) : std::nullopt;
  if (!data || !data->openUrl) return;
  urlToOpen = data->openUrl->url;
  if (buttonLabel) buttonLabel->text = data->openUrl->buttonText;
}
void UrllOfferButton::PurchaseProduct(const std::string&, const std::string&) { services::OpenAddress(urlToOpen); }
}
