#pragma once
#include "app/records/ItemInstance.hpp"
#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// The game without advertisements: bought once, and kept.
struct NoAdsManager {
  static constexpr auto NoAdsCoreId = "kv.removeads";  // in the id of whatever brings it
  static const std::string& NoAdsIAPPurchaseID();      // the regular product
  static const std::string& NoAdsOfferSaleID();
  static bool CheckNoAdsID(const std::string& itemId) { return itemId.find(NoAdsCoreId) != std::string::npos; }
  static bool CheckNoAdsIAPItem(const std::string& itemId) { return itemId == NoAdsIAPPurchaseID(); }
  static bool CheckNoadsPurchase(const std::string& itemId);  // true: it was, and is noted
  static void NoAdsPurchased();
  static bool HasRemoveAdsSale();
  static bool CheckForHideNoAdsStoreItem(const StoreItem& item);
  static bool CheckForNoAdsException(const StoreItem& item);   // false for one beside the regular product
  static const ItemInstance* GetNoAdsSaleOfferItemInstance();  // null for none
};
}
