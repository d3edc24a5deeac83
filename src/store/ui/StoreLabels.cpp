/*
 * Fills the small parts of offer cards and takes away those with nothing to show. Some are handed
 * their data from outside, the price labels look theirs up at the first frame, and the last two
 * destroy their own object when a condition holds.
 */
#include "store/ui/StoreLabels.hpp"

#include "app/utils/TextFormat.hpp"
#include "offers/SpecialOfferManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "store/NoAdsManager.hpp"
#include "store/PurchaseManager.hpp"
#include "store/StoreManager.hpp"

namespace cribbage {
REGISTER(StoreBonusLabel)
REGISTER(StoreDiscountLabel)
REGISTER(OldOfferPriceText)
REGISTER(AdsSaleOldPriceLabel)
REGISTER(StoreBundleItem)
REGISTER(PurchaseLabel)
REGISTER(HideIfSpecialOfferAvailable)
REGISTER(DisableOnPurchases)

static void Write(std::initializer_list<Ref<Label>> labels, const std::string& text) {
  for (auto& label : labels)
    if (label) label->text = text;
}

void StoreBonusLabel::UpdateBonusLabel(const OfferCustomData& data) {
  const auto& bonus = useText2 ? data.bonusText2 : data.bonusText;
  Owner().SetActive(!bonus.empty());
  std::string format = bonusTextFormat;
  // Turns a typed backslash and n into a real line break. It happens before the bonus is put in,
  // so the bonus text itself stays untouched.
  for (size_t at; (at = format.find("\\n")) != format.npos;) format.replace(at, 2, "\n");
  Write({bonusText, bonusTextPro}, FormatText(format, {bonus}));
}
void StoreDiscountLabel::SetDiscountText(std::string text) {
  Owner().SetActive(!text.empty());
  if (singleLine) std::replace(text.begin(), text.end(), '\n', ' ');
  bannerLabel->text = text;
}
void OldOfferPriceText::FirstFrame() { Write({oldPriceLabel, oldPriceLabelPro}, StoreManager::PriceText(oldOfferID)); }
void AdsSaleOldPriceLabel::FirstFrame() {
  // The id must be set first, because the base method reads it.
  oldOfferID = NoAdsManager::NoAdsIAPPurchaseID();
  OldOfferPriceText::FirstFrame();
}

int64_t StoreBundleItemBase::GetBundledItemCount(const CatalogItem& item) const {
  if (!item.Bundle) return 0;
  const auto& [items, currencies] = *item.Bundle;
  const auto currency = currencies.find(itemId);
  // A currency gives its amount; otherwise the id is counted among the items, so one listed three
  // times gives 3.
  return currency != currencies.end() ? currency->second : std::count(items.begin(), items.end(), itemId);
}
void StoreBundleItemBase::UpdateQuantity(const CatalogItem& item) {
  quantity = GetBundledItemCount(item);
  Owner().SetActive(quantity > 0);
  if (quantity > 0) Refresh();
}
void StoreBundleItem::Refresh() { label->text = FormatText(labelFormat, {quantity}); }

void PurchaseLabel::FirstFrame() {
  // Stays on the label if no item is found.
  label->text = "???";
  PurchaseManager::GetCatalogItem(purchaseId, [self = Ref(*this)](const CatalogItem* item) {
    const auto cost = PurchaseManager::GetCoinCost(item);
    // The remembered cost starts at -1, so a cost of 0 is written too. It changes only when both
    // label and item are there.
    if (!self || !item || std::exchange(self->previousCostValue, cost) == cost) return;
    self->label->text = std::to_string(cost);
  });
}
void HideIfSpecialOfferAvailable::Created() {
  if (SpecialOfferManager::HasAvailableOffers()) Owner().Destroy();
}
void DisableOnPurchases::Frame() {
  // Checked in each frame, so the object also goes when the first payment comes while it is on
  // screen.
  if (StatisticsManager::TotalDollarsSpent() > 0) Owner().Destroy();
}
}
