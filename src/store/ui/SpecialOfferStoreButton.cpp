#include "store/ui/SpecialOfferStoreButton.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "offers/ui/RevampedSaleOffer.hpp"

namespace cribbage {
REGISTER(SpecialOfferStoreButton)

void SpecialOfferStoreButton::SetupSaleOffer(const ItemInstance& offerInstance) {
  itemInstance = offerInstance;
  Owner().Get<RevampedSaleOffer>()->itemInstance = offerInstance;
  const auto* offer = PlayFabManager::CatalogItemForOffer(offerInstance);
  const auto data = offer ? RevampedCatalogCustomData::Parse(offer->CustomData) : std::nullopt;
  if (!data) return;
  PlayFabManager::GetDefaultCatalogItem(data->purchaseItem, [self = Ref(*this)](const CatalogItem* item) {
    if (self && item) self->catalogItem = *item;
  });
}
void SpecialOfferStoreButton::OnPurchased() {
  AnalyticsManager::LogOfferPurchased(source, itemInstance);
  if (const auto report = Owner().Get<RevampedSaleOffer>()->OnPurchased()) report();
  StoreItemButton::OnPurchased();
}
}
