#pragma once
#include "app/records/CustomData.hpp"
#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// What the items of stores say of themselves, read once for each item.
struct StoreItemCustomDataManager {
  static const StoreItemCustomData* GetCustomData(const StoreItem& storeItem);  // null for none
  static bool CheckItemVersion(const StoreItem& storeItem);                     // this version of the game may show it
  static std::string Segment(const StoreItem& storeItem);
  static std::vector<UnlockType> WhichItemTypesMustBeUnlocked(const StoreItem& storeItem);
};
}
