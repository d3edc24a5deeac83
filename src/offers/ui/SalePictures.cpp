#include "offers/ui/SalePictures.hpp"

#include "app/AppManager.hpp"
#include "app/assets/SaleAssets.hpp"
#include "backend/PlayFabDataStore.hpp"

namespace cribbage {
std::string SaleSprite(const std::string& id) {
  const auto* assets = AppManager::GetAssetByName<RevampedSaleAssets>(AssetTypeConfig::RevampedSale);
  return id.empty() ? id : assets->GetAssetSprite(id);
}
void ShowSalePicture(const Ref<Picture>& picture, const std::string& sprite) {
  if (!picture) return;
  picture->Owner().SetActive(!sprite.empty());
  if (!sprite.empty()) picture->art.name = sprite;
}

static std::string SpriteOfPart(const CatalogItem& bundle, const char* what) {
  for (auto& id : bundle.Bundle->BundledItems) {
    const auto* part = id.find(what) == id.npos ? nullptr : PlayFabDataStore::GetItemFromDefaultCatalog(id);
    if (const auto data = part ? RewardCustomData::Parse(part->CustomData) : std::nullopt)
      return data->standardSpriteID;
  }
  return {};
}
void ShowPortrait(const OfferDataExtractor& extractor, const Ref<Picture>& avatar, const Ref<Picture>& frame) {
  const bool isPortrait = extractor.CheckForCustomizeCorrectBundleData();
  const auto show = [&](const Ref<Picture>& picture, const char* what) {
    ShowSalePicture(picture, isPortrait ? SpriteOfPart(*extractor.PurchaseCatalogItem(), what) : "");
  };
  show(avatar, OfferDataExtractor::AVATAR_ID);
  show(frame, OfferDataExtractor::FRAME_ID);
}
}
