#pragma once
#include "app/assets/GameAssetConfig.hpp"

namespace cribbage {
using CustomData = std::map<std::string, std::string>;  // of an inventory item
struct ItemInstanceExtensions {
  // The sale template that an item names; empty when it names none.
  static std::string CustomDataRevampedSalePrefabId(const CustomData& customData);
};

struct SalePrefabAsset {
  std::string offerType, prefab;
  void Fields(Archive& a);
};
// Where and with what a sale shows; each answer is a view name, or empty.
class RevampedSaleAssets : public Asset {
 public:
  std::vector<SceneObjectAssetData> assetList;
  std::vector<SalePrefabAsset> saleLobbyPrefabAsset, salePopperPrefabAsset, saleStorePrefabAsset,
      saleFullScreenPrefabAsset;
  void Fields(Archive& a);

  std::string GetLobbyCardPrefab(const CustomData& offer) const { return Prefab(offer, saleLobbyPrefabAsset); }
  std::string GetStoreCardPrefab(const CustomData& offer) const { return Prefab(offer, saleStorePrefabAsset); }
  std::string GetPopperPrefab(const CustomData& offer) const { return Prefab(offer, salePopperPrefabAsset); }
  std::string GetFullScrenDialogPrefab(const CustomData& offer) const {
    return Prefab(offer, saleFullScreenPrefabAsset);
  }
  std::string GetAssetSprite(std::string_view assetId) const;

 private:
  static std::string Prefab(const CustomData& offer, const std::vector<SalePrefabAsset>& in);
};

class DailyWheelAssets : public Asset {
 public:
  std::vector<SceneObjectAssetData> assetList;
  std::string GetAssetSprite(std::string_view assetId) const;
  void Fields(Archive& a);
};
}
