#pragma once
#include "app/ItemTypes.hpp"
#include "base/archive.hpp"

// What items of catalogues, stores and inventories say of themselves, as JSON.
namespace cribbage {
struct QuickStoreCustomData {
  std::string title;
  void Fields(Archive& a);
};
struct CatalogItemCustomData {
  std::string promo;
  QuickStoreCustomData quickStore;
  RewardType rewardType{};
  int rewardAmount = 0;
  static std::optional<CatalogItemCustomData> Parse(std::string_view json);  // nothing for no text
  void Fields(Archive& a);
};
struct RewardCustomData {
  std::string standardSpriteID;
  static std::optional<RewardCustomData> Parse(std::string_view json);
  void Fields(Archive& a);
};
struct BundleCustomData {
  std::string promo;
  static std::optional<BundleCustomData> Parse(std::string_view json);
  void Fields(Archive& a);
};

struct AssetBundleInfo {
  std::string key, minVersion;  // the lowest version of the game that may load it
  void Fields(Archive& a);
};
struct OpenUrl {
  std::string url, buttonText;
  void Fields(Archive& a);
};
struct OfferCustomData {
  std::string icon, storePrefabPath, popperPrefabPath, dialogPrefabPath, mainMenuPrefabPath, purchaseItem, bonusText,
      bonusText2, taskType, dropTableId;
  std::optional<AssetBundleInfo> assetBundle;
  QuickStoreCustomData quickStore;
  std::optional<OpenUrl> openUrl;
  int discountValue = 0, coinMultiplier = 1, expMultiplier = 1, medalMultiplier = 1, taskTargetAmount = 0;
  bool dialogAutoDisplayDisabled = false;
  static std::optional<OfferCustomData> Parse(std::string_view json);
  void Fields(Archive& a);
};
// Of the second generation of offers.
struct RevampedCatalogCustomData {
  std::string purchaseItem, bonusText, saleTagSprite, mainImageSprite, popperSprite, minVersion;
  int discountPercent = 0;
  static std::optional<RevampedCatalogCustomData> Parse(std::string_view json);
  std::string ToJson() const;
  void Fields(Archive& a);
};

ENUMERATION(EnumGrandOfferType, NoAdsSale, NPO, DUS, SubscriptionSale, ReSubscriptionSale, TournamentOffer)
struct RevampedInstanceExtraData {
  std::optional<int> difficulty;
  std::string prefabId;
  static std::optional<RevampedInstanceExtraData> Parse(std::string_view json);
  void Fields(Archive& a);
};
struct RevampedInstanceCustomData {
  EnumGrandOfferType offerType{};
  std::string titleOverride, extraData, popperIcon;
  int64_t expiration = 0;
  static RevampedInstanceCustomData Parse(const std::map<std::string, std::string>& data);  // numbers come as texts
  Json ToJson() const;                                                                      // without empty fields
  void Fields(Archive& a);
};

ENUMERATION(StoreItemIcon, None, Small, Medium, Large)
struct StoreItemCustomData {
  StoreItemIcon icon{};
  std::string minVersion, segment;
  std::vector<UnlockType> mustBeUnlocked;
  void Fields(Archive& a);
};
struct BundleStoreItemCustomData {
  std::string prefabId, iconName;
  static std::optional<BundleStoreItemCustomData> Parse(std::string_view json);
  void Fields(Archive& a);
};

struct Int2 {
  int minValue = 0, maxValue = 0;
  void Fields(Archive& a);
};
}
