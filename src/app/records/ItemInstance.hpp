#pragma once
#include "base/archive.hpp"
#include "base/date.hpp"

namespace cribbage {
// Something that the player has.
struct ItemInstance {
  std::string ItemId, ItemInstanceId, ItemClass, CatalogVersion;
  std::optional<int> RemainingUses;
  std::string UnitCurrency;  // what was paid for it
  int64_t UnitPrice = 0;
  std::map<std::string, std::string> CustomData;
  std::optional<Utc> PurchaseDate, Expiration;
  void Fields(Archive& a);
};
}
