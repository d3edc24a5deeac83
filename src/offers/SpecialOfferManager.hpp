#pragma once
#include "app/records/ItemInstance.hpp"
#include "app/records/SpecialOfferSeason.hpp"
#include "engine/time.hpp"

namespace cribbage {
// The views of the older offers: events, and bundles in the dress of their season. Empty for one that has none.
struct SpecialOfferManager {
  static std::vector<ItemInstance> GetTimedOffers();
  static bool HasAvailableOffers() { return !GetTimedOffers().empty(); }
  static bool IsOfferBundle(const ItemInstance& offer);
  static bool IsLocalOfferBundle(const ItemInstance& offer);
  static SpecialOfferSeason GetSeason(engine::Local date);

  static std::string GetMainMenuCardPrefab(const ItemInstance& offer);
  static std::string GetPopperPrefab(const ItemInstance& offer);
  static std::string GetStorePrefab(const ItemInstance& offer);
  static std::string GetDialogPrefab(const ItemInstance& offer);  // counts as seen
};
}
