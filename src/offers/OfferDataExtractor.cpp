#include "offers/OfferDataExtractor.hpp"

#include "backend/PlayFabManager.hpp"
#include "base/unicode.hpp"

namespace cribbage {
using Extractor = OfferDataExtractor;

void Extractor::ParseOfferItemData() {
  if (const auto* item = PlayFabManager::CatalogItemForOffer(offer)) {
    catalogOfferItem = *item;
    catalog = RevampedCatalogCustomData::Parse(item->CustomData);
  }
  instance = RevampedInstanceCustomData::Parse(offer.CustomData);
}
bool Extractor::Extract() {
  ParseOfferItemData();
  if (!catalog) return false;
  PlayFabManager::GetDefaultCatalogItem(catalog->purchaseItem, [self = engine::Ref(*this)](const CatalogItem* item) {
    if (self && item) self->purchaseCatalogItem = *item;
  });
  return true;
}
void Extractor::Extract(std::function<void()> callback) { StartRoutine(FindProduct(std::move(callback))); }
// The catalogue may come late, or not know a product that is new.
engine::Routine Extractor::FindProduct(std::function<void()> callback) {
  constexpr double kPause = 3;
  while (!purchaseCatalogItem) {
    Extract();
    const double next = engine::TheClock().Real() + kPause;
    co_await engine::Until([=, this] { return purchaseCatalogItem || engine::TheClock().Real() >= next; });
  }
  if (callback) callback();
}

std::string Extractor::GetTitleLabelText() const {
  const auto name = catalogOfferItem ? Trimmed(catalogOfferItem->DisplayName) : "";
  return name.empty() ? Trimmed(instance.titleOverride) : name;
}
std::string Extractor::GetTitleImageId() const {
  if (offer.CustomData.empty()) return "";
  switch (instance.offerType) {
    case EnumGrandOfferType::DUS: return "RedTopTitle";
    case EnumGrandOfferType::TournamentOffer: return "BlueTopTitle";
    case EnumGrandOfferType::NoAdsSale:
    case EnumGrandOfferType::NPO:
    case EnumGrandOfferType::SubscriptionSale: return "YellowTopTitle";
    case EnumGrandOfferType::ReSubscriptionSale: break;
  }
  return "";
}
std::string Extractor::GetSaleBonusText() const { return catalog ? Trimmed(catalog->bonusText) : ""; }
std::string Extractor::GetSaleTagSpriteId() const { return catalog ? Trimmed(catalog->saleTagSprite) : ""; }
std::string Extractor::GetMasterImageID() const { return catalog ? Trimmed(catalog->mainImageSprite) : ""; }
std::string Extractor::GetDescription() const { return catalogOfferItem ? Trimmed(catalogOfferItem->Description) : ""; }
std::optional<int> Extractor::GetDiscountPercent() const {
  if (instance.offerType == EnumGrandOfferType::NPO) return 0;
  return catalog ? std::optional(catalog->discountPercent) : std::nullopt;
}
std::string Extractor::GetPopperSpriteId() const {
  if (instance.offerType == EnumGrandOfferType::TournamentOffer) return Trimmed(instance.popperIcon);
  return catalog ? Trimmed(catalog->popperSprite) : "";
}
std::optional<int> Extractor::GetDifficulty() const {
  const auto extra = RevampedInstanceExtraData::Parse(instance.extraData);
  return extra ? extra->difficulty : std::nullopt;
}

std::optional<engine::Utc> Extractor::GetExpireTimeUTC() const {
  if (offer.Expiration || !instance.expiration) return offer.Expiration;
  return engine::Utc(std::chrono::seconds(instance.expiration));
}
std::optional<engine::Local> Extractor::GetExpireTimeLocal() const {
  const auto time = GetExpireTimeUTC();
  return time ? std::optional(engine::TheClock().ToLocal(*time)) : std::nullopt;
}

bool Extractor::CheckForCustomizeCorrectBundleData() const {
  return purchaseCatalogItem && CheckForCustomizeCorrectFromCatalogItem(*purchaseCatalogItem);
}
bool Extractor::CheckForCustomizeCorrectFromCatalogItem(const CatalogItem& item) {
  if (!item.Bundle) return false;
  const auto& parts = item.Bundle->BundledItems;
  const auto count = [&](const char* what) {
    return std::count_if(parts.begin(), parts.end(), [=](auto& id) { return id.find(what) != id.npos; });
  };
  return count(AVATAR_ID) == 1 && count(FRAME_ID) == 1;
}
}
