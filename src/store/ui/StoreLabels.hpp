#pragma once
#include "app/records/CatalogItem.hpp"
#include "app/records/CustomData.hpp"
#include "ui/Widgets.hpp"

// Small parts that the cards of offers carry.
namespace cribbage {
class StoreBonusLabel : public Component {
 public:
  Ref<Label> bonusText, bonusTextPro;
  std::string bonusTextFormat = "{0}";  // "\n" in it is a new line
  bool useText2 = false;
  FIELDS(Component, Optional(bonusText), Optional(bonusTextPro), bonusTextFormat, useText2)
  void UpdateBonusLabel(const OfferCustomData& data);
};

class StoreDiscountLabel : public Component {
 public:
  Ref<Label> bannerLabel;
  bool singleLine = false;
  FIELDS(Component, bannerLabel, singleLine)
  void SetDiscountText(std::string text);  // empty hides it
};

// What a product cost before.
class OldOfferPriceText : public Component {
 public:
  std::string oldOfferID;
  Ref<Label> oldPriceLabel, oldPriceLabelPro;
  FIELDS(Component, oldOfferID, Optional(oldPriceLabel), Optional(oldPriceLabelPro))

 protected:
  void FirstFrame() override;
};
class AdsSaleOldPriceLabel : public OldOfferPriceText {
  void FirstFrame() override;
};

// One thing in an offer, and how many.
class StoreBundleItemBase : public Component {
 public:
  std::string itemId;
  int64_t quantity = 0;
  FIELDS(Component, itemId)
  virtual int64_t GetBundledItemCount(const CatalogItem& item) const;
  virtual void UpdateQuantity(const CatalogItem& item);
  virtual void Refresh() {}
};
class StoreBundleItem : public StoreBundleItemBase {
 public:
  Ref<Label> label;
  std::string labelFormat = "{0}";
  FIELDS(StoreBundleItemBase, label, labelFormat)
  void Refresh() override;
};

// An item's price in coins, as soon as the catalogue is there.
class PurchaseLabel : public Component {
 public:
  std::string purchaseId;
  Ref<Label> label;
  FIELDS(Component, purchaseId, label)

 private:
  void FirstFrame() override;
  int64_t previousCostValue = -1;
};

class HideIfSpecialOfferAvailable : public Component {
  void Created() override;
};
// For those who have never paid.
class DisableOnPurchases : public Component {
  void Created() override { Frame(); }
  void Frame() override;
};
}
