#pragma once
#include <functional>
#include <vector>

#include "app/records/ItemInstance.hpp"

namespace cribbage {
class StoreItemButton;

// The views of the older offers: events and bundles for a season.
struct SpecialOfferManager {
  using CardHandler = std::function<void(const std::string& offerId, StoreItemButton*)>;
  static std::vector<ItemInstance> GetTimedOffers();
  static bool HasAvailableOffers() { return !GetTimedOffers().empty(); }
  // FIXME: they have no cards yet.
  static void GetMainMenuCard(const CardHandler& handler) { handler({}, nullptr); }
  static void GetMainMenuCard(const ItemInstance&, const CardHandler& handler) { handler({}, nullptr); }
  static std::string GetStorePrefab(const ItemInstance&) { return {}; }  // the view of its card in stores
};
}
