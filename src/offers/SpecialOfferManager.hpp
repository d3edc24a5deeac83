#pragma once
#include <functional>
#include <vector>

#include "app/records/ItemInstance.hpp"

namespace cribbage {
class StoreItemButton;

// FIXME: no offers yet.
struct SpecialOfferManager {
  using CardHandler = std::function<void(const std::string& offerId, StoreItemButton*)>;
  static void GetMainMenuCard(const CardHandler& handler) { handler({}, nullptr); }
  static void GetMainMenuCard(const ItemInstance&, const CardHandler& handler) { handler({}, nullptr); }
  static std::vector<ItemInstance> Offers() { return {}; }               // in the player's inventory
  static std::string GetStorePrefab(const ItemInstance&) { return {}; }  // the view of its card in stores
};
// FIXME: promotes nothing yet.
struct PromotionalItemsManager {
  static int CountPromotionalItems() { return 0; }
  static bool WasActivated() { return false; }
};
}
