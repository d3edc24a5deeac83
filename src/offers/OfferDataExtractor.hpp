#pragma once
#include "app/records/CustomData.hpp"
#include "app/records/ItemInstance.hpp"
#include "app/records/PlayFab.hpp"
#include "engine/living.hpp"
#include "engine/routine.hpp"
#include "engine/time.hpp"

namespace cribbage {
// All that is known of one offer: its entry in the offers' catalogue, the granted copy, and the product it sells.
// It belongs to the view that asks: with it ends the search for the product.
class OfferDataExtractor : public engine::Living, public engine::RoutineOwner {
 public:
  static constexpr auto AVATAR_ID = "avataritem", FRAME_ID = "frameitem";
  explicit OfferDataExtractor(ItemInstance offer) : offer(std::move(offer)) {}
  void Extract(std::function<void()> callback);  // called once the product is known
  bool Extract();                                // doesn't wait for it; false for an offer without data

  EnumGrandOfferType OfferType() const { return instance.offerType; }
  std::string GetPurchaseItemId() const { return purchaseCatalogItem ? purchaseCatalogItem->ItemId : ""; }
  std::string GetTitleLabelText() const;
  std::string GetTitleImageId() const;
  std::string GetSaleBonusText() const;
  std::string GetSaleTagSpriteId() const;
  std::optional<int> GetDiscountPercent() const;
  std::string GetPopperSpriteId() const;
  std::string GetDescription() const;
  std::string GetMasterImageID() const;
  std::optional<int> GetDifficulty() const;
  std::optional<engine::Utc> GetExpireTimeUTC() const;
  std::optional<engine::Local> GetExpireTimeLocal() const;
  bool CheckForCustomizeCorrectBundleData() const;  // one portrait and one frame
  static bool CheckForCustomizeCorrectFromCatalogItem(const CatalogItem& item);

  const std::optional<CatalogItem>& OfferCatalogItem() const { return catalogOfferItem; }
  const std::optional<CatalogItem>& PurchaseCatalogItem() const { return purchaseCatalogItem; }

 private:
  void ParseOfferItemData();
  engine::Routine FindProduct(std::function<void()> callback);
  const ItemInstance offer;
  std::optional<CatalogItem> catalogOfferItem, purchaseCatalogItem;
  std::optional<RevampedCatalogCustomData> catalog;
  RevampedInstanceCustomData instance;
};
}
