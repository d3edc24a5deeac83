#include "offers/SinglePlayerEventsManager.hpp"

#include "backend/PlayFabManager.hpp"
#include "goals/LocalSinglePlayerEventManager.hpp"
#include "offers/ActiveOfferProvider.hpp"

namespace cribbage {
// Events don't add up: the best one counts. Data that can't be read multiplies nothing.
static int MaxValueForOffers(int OfferCustomData::*factor) {
  int most = 1;
  for (auto& offer : ActiveOfferProvider::ActiveOffers())
    if (const auto data = PlayFabManager::GetOfferCustomData(&offer)) most = std::max(most, (*data).*factor);
  return most;
}
int SinglePlayerEventsManager::CoinMultiplier() { return MaxValueForOffers(&OfferCustomData::coinMultiplier); }
int SinglePlayerEventsManager::ExpMultiplier() { return MaxValueForOffers(&OfferCustomData::expMultiplier); }
int SinglePlayerEventsManager::MedalMultiplier() { return MaxValueForOffers(&OfferCustomData::medalMultiplier); }

bool SinglePlayerEventsManager::HasAvailableLiveOpsOffers() {
  const auto offers = ActiveOfferProvider::GetAvailableOffers();
  return std::any_of(offers.begin(), offers.end(), CheckForLiveOpsOfferClass);
}
bool SinglePlayerEventsManager::CheckForLiveOpsOfferClass(const ItemInstance& offer) {
  const auto* item = PlayFabManager::CatalogItemForOffer(offer);
  return item && item->HasTag(LIVEOPS_OFFER_TAG_NAME) && !ShouldIgnoreOffer(offer);
}
bool SinglePlayerEventsManager::ShouldIgnoreOffer(const ItemInstance& offer) {
  const auto* item = PlayFabManager::CatalogItemForOffer(offer);
  return item && item->HasTag(LIVEOPS_OFFER_TAG_NAME) &&
         item->HasTag(SPE_OFFER_TAG_NAME) != LocalSinglePlayerEventManager::LocalSinglePlayerEventsAvailable();
}
}
