#include "store/ClubSubscriptionManager.hpp"

#include "ads/AdManager.hpp"
#include "store/ui/StoreItemButtonBase.hpp"

namespace cribbage {
StoreItemButton* ClubSubscriptionManager::TryGetOfferButton() {
  return &engine::Open<StoreItemButton>("ClubOfferCard");
}
void ClubSubscriptionManager::ActivateAfterFirstAd() {
  if (AdManager::FirstAdShown() && SubscriptionTestActive()) ActivateSubscriptions();
}
}
