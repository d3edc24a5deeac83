#pragma once
#include "app/assets/Asset.hpp"
#include "app/records/CustomData.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
// Which store of the back end a quick store shows, and how.
struct StoreConfig {
  QuickStoreType storeType{};
  PowerupType powerUpType{};
  std::string defaultStoreId, storeIdLookupVariable;  // the second names a remote variable that may replace the first
  std::string titleText, oneItemTitleText;            // the second where the last one was just used up
  std::string smallItem, mediumItem, largeItem;
  std::string StoreIdentifier() const;
  const std::string& SpriteForIcon(StoreItemIcon icon) const;
  void Fields(Archive& a);
};

class QuickStoreConfig : public Asset {
 public:
  static const QuickStoreConfig& Get();
  const StoreConfig* ConfigForStore(PowerupType type) const;  // null for none
  const StoreConfig* ConfigForStore(QuickStoreType type) const;
  std::vector<StoreConfig> prefabs;
  void Fields(Archive& a) { a("prefabs", prefabs); }
};
}
