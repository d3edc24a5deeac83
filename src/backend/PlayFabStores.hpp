#pragma once
#include "app/records/PlayFab.hpp"
#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// Stores of the back end, each kept for the process as it was when it was fetched.
struct PlayFabStores {
  using StoreHandler = std::function<void(const PlayfabStore*)>;  // null for none
  static void StartCachePlayFabStores();
  static void GetStore(const std::string& storeIdentifier, StoreHandler handler);
  static void GetStores(const std::vector<std::string>& storeIdentifiers,
                        std::function<void(const std::vector<PlayfabStore>&)> handler);
  static void GetStoreItems(const std::string& storeId, PlayFabHandler<GetStoreItemsResult> handler);
  static std::string GetFacebookPurchaseItemURL(const CatalogItem& item);
  static std::string GetFacebookPurchaseItemURL(const PlayfabStore& store, const StoreItem& item);
  static std::map<std::string, PlayfabStore>& StoreCache();
};
}
