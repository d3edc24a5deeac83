#include "app/assets/SaleAssets.hpp"

#include "app/assets/GameAssetData.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::RevampedSale, RevampedSaleAssets)
REGISTER_ASSET(AssetTypeConfig::DailyWheel, DailyWheelAssets)

std::string ItemInstanceExtensions::CustomDataRevampedSalePrefabId(const CustomData& customData) {
  const auto extra = customData.find("extraData");
  const auto data = extra == customData.end() ? std::nullopt : ParseJson(extra->second);
  if (!data || !data->is_object()) return {};
  const auto id = data->find("prefabId");
  return id != data->end() && id->is_string() ? id->get<std::string>() : std::string();
}

void SalePrefabAsset::Fields(Archive& a) { a("offerType", offerType), a("prefab", prefab); }
void RevampedSaleAssets::Fields(Archive& a) {
  a("assetList", assetList);
  a("saleLobbyPrefabAsset", saleLobbyPrefabAsset);
  a("salePopperPrefabAsset", salePopperPrefabAsset);
  a("saleStorePrefabAsset", saleStorePrefabAsset);
  a("saleFullScreenPrefabAsset", saleFullScreenPrefabAsset);
}
std::string RevampedSaleAssets::Prefab(const CustomData& offer, const std::vector<SalePrefabAsset>& in) {
  const auto id = ItemInstanceExtensions::CustomDataRevampedSalePrefabId(offer);
  const auto* found = id.empty() ? nullptr : FindBy(in, &SalePrefabAsset::offerType, id);
  return found ? found->prefab : std::string();
}
std::string RevampedSaleAssets::GetAssetSprite(std::string_view assetId) const { return SpriteOf(assetList, assetId); }

void DailyWheelAssets::Fields(Archive& a) { a("assetList", assetList); }
std::string DailyWheelAssets::GetAssetSprite(std::string_view assetId) const { return SpriteOf(assetList, assetId); }
}
