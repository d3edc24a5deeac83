#include "app/records/CustomData.hpp"

#include "base/log.hpp"

namespace cribbage {
template <class T>
static std::optional<T> ParseCustomData(std::string_view json) {
  T data;
  if (json.empty() || !ParseJson(json)) return std::nullopt;
  FromText(json, data);
  return data;
}
#define PARSED_FROM_TEXT(T) \
  std::optional<T> T::Parse(std::string_view json) { return ParseCustomData<T>(json); }
PARSED_FROM_TEXT(CatalogItemCustomData)
PARSED_FROM_TEXT(RewardCustomData)
PARSED_FROM_TEXT(BundleCustomData)
PARSED_FROM_TEXT(OfferCustomData)
PARSED_FROM_TEXT(RevampedInstanceExtraData)
PARSED_FROM_TEXT(BundleStoreItemCustomData)
#undef PARSED_FROM_TEXT

void QuickStoreCustomData::Fields(Archive& a) { a("title", title); }
void CatalogItemCustomData::Fields(Archive& a) {
  a("promo", promo), a("quickStore", quickStore), a("rewardType", rewardType), a("rewardAmount", rewardAmount);
}
void RewardCustomData::Fields(Archive& a) { a("standardSpriteID", standardSpriteID); }
void BundleCustomData::Fields(Archive& a) { a("promo", promo); }
void AssetBundleInfo::Fields(Archive& a) { a("key", key), a("minVersion", minVersion); }
void OpenUrl::Fields(Archive& a) { a("url", url), a("buttonText", buttonText); }
void RevampedInstanceExtraData::Fields(Archive& a) { a("difficulty", difficulty), a("prefabId", prefabId); }
void RevampedInstanceCustomData::Fields(Archive& a) {
  a("offerType", offerType), a("titleOverride", titleOverride), a("expiration", expiration);
  a("extraData", extraData), a("popperIcon", popperIcon);
}
void StoreItemCustomData::Fields(Archive& a) {
  a("icon", icon), a("minVersion", minVersion), a("segment", segment), a("mustBeUnlocked", mustBeUnlocked);
}
void BundleStoreItemCustomData::Fields(Archive& a) { a("prefabId", prefabId), a("iconName", iconName); }
void Int2::Fields(Archive& a) { a("minValue", minValue), a("maxValue", maxValue); }

void OfferCustomData::Fields(Archive& a) {
  a("icon", icon), a("assetBundle", assetBundle), a("storePrefabPath", storePrefabPath);
  a("popperPrefabPath", popperPrefabPath), a("dialogPrefabPath", dialogPrefabPath);
  a("mainMenuPrefabPath", mainMenuPrefabPath), a("purchaseItem", purchaseItem), a("bonusText", bonusText);
  a("bonusText2", bonusText2), a("discountValue", discountValue), a("quickStore", quickStore), a("openUrl", openUrl);
  a("dialogAutoDisplayDisabled", dialogAutoDisplayDisabled), a("coinMultiplier", coinMultiplier);
  a("expMultiplier", expMultiplier), a("medalMultiplier", medalMultiplier), a("taskType", taskType);
  a("taskTargetAmount", taskTargetAmount), a("dropTableId", dropTableId);
}

std::optional<RevampedCatalogCustomData> RevampedCatalogCustomData::Parse(std::string_view json) {
  if (json.empty()) LogInfo("Data Json for RevampedCatalogCustomData is Null:");
  return ParseCustomData<RevampedCatalogCustomData>(json);
}
void RevampedCatalogCustomData::Fields(Archive& a) {
  a("purchaseItem", purchaseItem), a("bonusText", bonusText), a("discountPercent", discountPercent);
  a("saleTagSprite", saleTagSprite), a("mainImageSprite", mainImageSprite), a("popperSprite", popperSprite);
  a("minVersion", minVersion);
}

RevampedInstanceCustomData RevampedInstanceCustomData::Parse(const std::map<std::string, std::string>& data) {
  Json json = Json::object();
  for (auto& [key, text] : data) {
    const bool isNumber = (key == "expiration" || key == "offerType") && !text.empty() &&
                          text.find_first_not_of("-0123456789") == text.npos;
    json[key] = isNumber ? Json(std::strtoll(text.c_str(), nullptr, 10)) : Json(text);
  }
  RevampedInstanceCustomData read;
  FromJson(json, read);
  return read;
}
Json RevampedInstanceCustomData::ToJson() const {
  Json json = base::ToJson(*this, NamedForm);
  json["offerType"] = Name(offerType);  // the first one is a value, too
  return json;
}
std::string RevampedCatalogCustomData::ToJson() const { return ToText(*this, NamedForm); }
}
