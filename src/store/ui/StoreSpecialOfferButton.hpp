#pragma once
#include "store/ui/StoreItemButtonBase.hpp"
#include "store/ui/StoreLabels.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// The card of a special offer; its product is named by the offer.
class StoreSpecialOfferButton : public StoreItemButton {
 public:
  Ref<Label> titleLabel, titleLabelPro, descriptionLabel;
  Ref<StoreBonusLabel> bonusLabel;
  Ref<CountdownTimer> countdownTimer;
  std::vector<Ref<StoreBundleItemBase>> bundleItems;
  bool splitDescriptionText = false;
  FIELDS(StoreItemButton, Optional(titleLabel), Optional(titleLabelPro), Optional(descriptionLabel),
         Optional(bonusLabel), Optional(countdownTimer), Optional(bundleItems), splitDescriptionText)
  void OnPurchased() override;

 protected:
  void FirstFrame() override;
};

// Opens an address in place of a purchase.
class UrllOfferButton : public StoreItemButton {
 public:
  Ref<Label> buttonLabel;
  std::string urlToOpen;
  FIELDS(StoreItemButton, Optional(buttonLabel), urlToOpen)
  void PurchaseProduct(const std::string& source, const std::string& trigger) override;

 protected:
  void FirstFrame() override;
};
}
