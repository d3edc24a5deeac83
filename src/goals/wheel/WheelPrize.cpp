#include "goals/wheel/WheelPrize.hpp"

#include "app/AppManager.hpp"
#include "app/assets/SaleAssets.hpp"
#include "app/records/CatalogItem.hpp"
#include "app/records/CustomData.hpp"

namespace cribbage {
std::optional<WheelPrize> WheelPrize::Of(const CatalogItem* item) {
  if (!item || !item->Bundle) return {};
  const auto look = RewardCustomData::Parse(item->CustomData);
  const auto& coins = item->Bundle->BundledVirtualCurrencies;
  const auto found = coins.find("CN");
  return WheelPrize{.sprite = look ? look->standardSpriteID : "",
                    .amount = int(found != coins.end() ? found->second : int64_t(item->Bundle->BundledItems.size()))};
}
std::string WheelPrize::Picture(const std::string& sprite, bool isJackpot) {
  const auto* assets = AppManager::GetAssetByName<DailyWheelAssets>(AssetTypeConfig::DailyWheel);
  return assets->GetAssetSprite(isJackpot ? "Jackpot_" + sprite.substr(0, sprite.find('.')) : sprite);
}
}
