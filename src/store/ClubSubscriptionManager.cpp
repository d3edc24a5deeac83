#include "store/ClubSubscriptionManager.hpp"

#include "ads/AdManager.hpp"
#include "store/StoreItemButton.hpp"

namespace cribbage {
REGISTER(StoreItemButton)

StoreItemButton* ClubSubscriptionManager::TryGetOfferButton() {
  return &engine::Open<StoreItemButton>("ClubOfferCard");
}
void ClubSubscriptionManager::ActivateAfterFirstAd() {
  if (AdManager::FirstAdShown() && SubscriptionTestActive()) ActivateSubscriptions();
}
}
