#include "offers/ActiveOfferProvider.hpp"

#include "backend/PlayFabManager.hpp"
#include "engine/time.hpp"
#include "offers/SpecialOfferManagerV2.hpp"

namespace cribbage {
using Offers = ActiveOfferProvider::Offers;

Offers ActiveOfferProvider::GetAvailableOffers() { return SpecialOfferManagerV2::ActiveOffers(); }
Offers ActiveOfferProvider::GetActiveOffers() { return SpecialOfferManagerV2::ActiveOffers(); }
Offers ActiveOfferProvider::ActiveOffers() {
  Offers active = PlayFabManager::Offers();
  std::erase_if(active, [now = engine::TheClock().UtcNow()](auto& offer) {
    const auto* item = PlayFabManager::CatalogItemForOffer(offer);
    return !item || item->CustomData.empty() || (offer.Expiration && *offer.Expiration <= now);
  });
  return active;
}
Offers ActiveOfferProvider::GetTimeSortedTimedOffers() {
  auto offers = GetAvailableOffers();
  std::stable_sort(offers.begin(), offers.end(), [](auto& a, auto& b) { return a.PurchaseDate > b.PurchaseDate; });
  return offers;
}
Offers ActiveOfferProvider::allAvailablePreviewOffers() { return {}; }

bool ActiveOfferProvider::CheckForRevampedSaleOfferClass(const ItemInstance& offer) {
  return offer.ItemClass == SpecialOfferManagerV2::OfferCalssName;
}
bool ActiveOfferProvider::CheckForLegacySaleOfferClass(const ItemInstance& offer) {
  const auto* item = PlayFabManager::CatalogItemForOffer(offer);
  return !item || item->HasTag(SpecialOfferManagerV2::LegacyOffersTagName);
}
bool ActiveOfferProvider::HasAvailableSaleOffers() {
  const auto offers = GetAvailableOffers();
  return std::any_of(offers.begin(), offers.end(), CheckForRevampedSaleOfferClass);
}

// FIXME: none is shown yet.
bool ActiveOfferProvider::CheckLocalOfferInstanceID(const std::string&) { return false; }
bool ActiveOfferProvider::HasOffersForFullScreenPreviewShow() { return false; }
void ActiveOfferProvider::SetLocalOfferShownStateList(const std::string&, bool) {}
void ActiveOfferProvider::RemoveLocalOfferShownStateList(const std::string&) {}
}
