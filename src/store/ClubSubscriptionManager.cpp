#include "store/ClubSubscriptionManager.hpp"

#include "store/StoreItemButton.hpp"

namespace cribbage {
REGISTER(StoreItemButton)

StoreItemButton* ClubSubscriptionManager::TryGetOfferButton() {
  return &engine::Open<StoreItemButton>("ClubOfferCard");
}
}
