#include "offers/ActiveOfferProvider.hpp"

#include "app/NotificationManager.hpp"
#include "app/PlayerRecord.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/time.hpp"
#include "offers/SpecialOfferManagerV2.hpp"
#include "store/StoreManager.hpp"

namespace cribbage {
using Offers = std::vector<ItemInstance>;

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

static PlayerRecord<std::map<std::string, bool>> localOffersShownState{"LocalOfferDictionary"};

ActiveOfferProvider::ActiveOfferProvider() {
  using Names = OfferNotifications;
  NotificationManager::AddObserver(this, Names::OfferCreatedNotification, [](const Notification& n) {
    const auto* offer = n.Data<ItemInstance>();
    if (offer && !localOffersShownState->contains(offer->ItemInstanceId))
      localOffersShownState.Change([&](auto& states) { states[offer->ItemInstanceId] = false; });
  });
  NotificationManager::AddObserver(this, Names::OfferExpiredNotification, [](const Notification& n) {
    if (const auto* instanceId = n.Data<std::string>()) RemoveLocalOfferShownStateList(*instanceId);
  });
}
Offers ActiveOfferProvider::allAvailablePreviewOffers() {
  auto offers = GetAvailableOffers();
  std::erase_if(offers, [](auto& offer) { return !CheckLocalOfferInstanceID(offer.ItemInstanceId); });
  return StoreManager::IsReady() ? offers : Offers();
}
bool ActiveOfferProvider::CheckLocalOfferInstanceID(const std::string& instanceId) {
  const auto known = localOffersShownState->find(instanceId);
  return known != localOffersShownState->end() && !known->second;
}
bool ActiveOfferProvider::HasOffersForFullScreenPreviewShow() {
  const auto& states = *localOffersShownState;
  return std::any_of(states.begin(), states.end(), [](auto& state) { return !state.second; });
}
void ActiveOfferProvider::SetLocalOfferShownStateList(const std::string& instanceId, bool state) {
  if (localOffersShownState->contains(instanceId))
    localOffersShownState.Change([&](auto& states) { states[instanceId] = state; });
}
void ActiveOfferProvider::RemoveLocalOfferShownStateList(const std::string& instanceId) {
  if (localOffersShownState->contains(instanceId))
    localOffersShownState.Change([&](auto& states) { states.erase(instanceId); });
}
}
