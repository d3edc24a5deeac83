#pragma once
#include "app/records/CatalogItem.hpp"

namespace cribbage {
// An item of a store, with that store's prices.
struct StoreItem {
  std::string ItemId;
  Currencies VirtualCurrencyPrices;
  Json CustomData;  // an object in one of the forms of CustomData.hpp
  void Fields(Archive& a);
};
struct GetStoreItemsResult {
  std::string StoreId, CatalogVersion;
  std::vector<StoreItem> Store;
  Json MarketingData;  // of the store as a whole
  void Fields(Archive& a);
};

// A store as it was when it was fetched.
class PlayfabStore {
 public:
  PlayfabStore() = default;
  explicit PlayfabStore(GetStoreItemsResult reply) : reply(std::move(reply)) {}
  const std::string& storeId() const { return reply.StoreId; }
  const std::string& catalogVersion() const { return reply.CatalogVersion; }
  const std::vector<StoreItem>& items() const { return reply.Store; }
  std::vector<StoreItem> RealMoneyItems() const {
    std::vector<StoreItem> found;
    for (auto& item : reply.Store)
      if (item.VirtualCurrencyPrices.contains("RM")) found.push_back(item);
    return found;
  }
  const Json& CustomData() const { return reply.MarketingData; }

 private:
  GetStoreItemsResult reply;
};
}
