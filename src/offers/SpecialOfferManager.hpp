#pragma once
#include <functional>

#include "store/StoreItemButton.hpp"

namespace cribbage {
// FIXME: no offers yet.
struct SpecialOfferManager {
  using CardHandler = std::function<void(const std::string& offerId, StoreItemButton*)>;
  static void GetMainMenuCard(const CardHandler&) {}
  static void GetMainMenuCard(const ItemInstance&, const CardHandler&) {}
  static std::vector<ItemInstance> Offers() { return {}; }  // in the player's inventory
};
// FIXME: promotes nothing yet.
struct PromotionalItemsManager {
  static int CountPromotionalItems() { return 0; }
  static bool WasActivated() { return false; }
};
}
