#include "store/StoreItemCustomDataManager.hpp"

#include "app/SystemInfoManager.hpp"

namespace cribbage {
const StoreItemCustomData* StoreItemCustomDataManager::GetCustomData(const StoreItem& storeItem) {
  static auto& cached = *new std::map<std::string, std::optional<StoreItemCustomData>>;
  const auto [entry, isNew] = cached.try_emplace(storeItem.ItemId);
  if (isNew && storeItem.CustomData.is_object()) FromJson(storeItem.CustomData, entry->second.emplace());
  return entry->second ? &*entry->second : nullptr;
}
bool StoreItemCustomDataManager::CheckItemVersion(const StoreItem& storeItem) {
  const auto* data = GetCustomData(storeItem);
  return !data || data->minVersion.empty() || SystemInfoManager::CheckMinimumBundleVersion(data->minVersion);
}
std::string StoreItemCustomDataManager::Segment(const StoreItem& storeItem) {
  const auto* data = GetCustomData(storeItem);
  return data ? data->segment : "";
}
std::vector<UnlockType> StoreItemCustomDataManager::WhichItemTypesMustBeUnlocked(const StoreItem& storeItem) {
  const auto* data = GetCustomData(storeItem);
  return data ? data->mustBeUnlocked : std::vector<UnlockType>();
}
}
