#pragma once
#include "app/records/CustomData.hpp"
#include "app/records/PlayFab.hpp"
#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// What can be owned or bought. The title's own catalogue is loaded once, at the login.
struct PlayFabCatalog {
  using Items = std::vector<CatalogItem>;
  using ItemHandler = std::function<void(const CatalogItem*)>;  // null for none
  static void LoadBesideLogin();
  static void GetDefaultCatalog(std::function<void(const Items*)> handler);
  static void GetDefaultCatalogItem(const std::string& itemId, ItemHandler handler);
  static void GetDefaultCatalogItem(const StoreItem& storeItem,
                                    std::function<void(const StoreItem&, const CatalogItem*)> handler);
  static void GetCatalogItem(const std::string& catalogID, const std::string& itemID, ItemHandler handler);
  static void GetCatalogItems(const std::string& catalog, PlayFabHandler<GetCatalogItemsResult> handler);
  static void GetRealMoneyCatalogItem(const std::string& itemId, ItemHandler handler);
  static void GetRealMoneyCatalogItems(std::function<void(const Items&)> handler);
  static void GetRealMoneyCatalogItemIds(std::function<void(const std::vector<std::string>&)> handler);

  static const CatalogItem* CatalogItemForOffer(const ItemInstance& offer);
  static const CatalogItem* CatalogItemForOfferByID(const std::string& offerID);
  static std::optional<OfferCustomData> GetOfferCustomData(const ItemInstance* offer);
};
}
