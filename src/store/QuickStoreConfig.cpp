#include "store/QuickStoreConfig.hpp"

#include "app/assets/GameAssetData.hpp"
#include "cloud/sdk/ZentoCloudSDKManager.hpp"

namespace cribbage {
void StoreConfig::Fields(Archive& a) {
  a("storeType", storeType), a("powerUpType", powerUpType), a("defaultStoreId", defaultStoreId);
  a("storeIdLookupVariable", storeIdLookupVariable), a("titleText", titleText), a("oneItemTitleText", oneItemTitleText);
  a("smallItem", smallItem), a("mediumItem", mediumItem), a("largeItem", largeItem);
}
std::string StoreConfig::StoreIdentifier() const {
  auto* cloud = ZentoCloudSDKManager::SharedManager();
  if (storeIdLookupVariable.empty() || !cloud || !cloud->ConfigurationService.IsReady()) return defaultStoreId;
  return cloud->ConfigurationService.GetVariable(storeIdLookupVariable, defaultStoreId);
}
const std::string& StoreConfig::SpriteForIcon(StoreItemIcon icon) const {
  return icon == StoreItemIcon::Medium ? mediumItem : icon == StoreItemIcon::Large ? largeItem : smallItem;
}

const QuickStoreConfig& QuickStoreConfig::Get() {
  static const auto& config = *[] {
    auto* read = new QuickStoreConfig;
    for (auto& problem : FromJson(GameAssetDataHolder::ReadConfiguration("QuickStoreConfig"), *read))
      LogError("QuickStoreConfig.json {}", problem);
    return read;
  }();
  return config;
}
template <class T>
static const StoreConfig* First(const std::vector<StoreConfig>& entries, T StoreConfig::*field, T wanted) {
  const auto found = std::find_if(entries.begin(), entries.end(), [&](auto& entry) { return entry.*field == wanted; });
  return found == entries.end() ? nullptr : &*found;
}
const StoreConfig* QuickStoreConfig::ConfigForStore(PowerupType type) const {
  return First(prefabs, &StoreConfig::powerUpType, type);
}
const StoreConfig* QuickStoreConfig::ConfigForStore(QuickStoreType type) const {
  return First(prefabs, &StoreConfig::storeType, type);
}
}
