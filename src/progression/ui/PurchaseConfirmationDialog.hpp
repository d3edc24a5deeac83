#pragma once
#include "app/records/CatalogItem.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Asks before coins are spent; a league costs what is missing for it.
class PurchaseConfirmationDialog : public PresentableCanvas {
 public:
  using Answer = std::function<void(bool confirmed)>;
  static void Show(const CatalogItem& item, Answer handler);
  void ConfirmPurchase() { Finish(true); }
  void CancelPurchase() { Finish(false); }
  void Dismiss() override;

  Ref<Picture> iconPlaceholder;
  Ref<Label> descriptionLabel, purchaseAmountLabel;
  Ref<Button> confirm, cancel;
  FIELDS(PresentableCanvas, iconPlaceholder, descriptionLabel, purchaseAmountLabel, confirm, cancel)

 protected:
  void FirstFrame() override;
  void Gone() override { Tell(); }

 private:
  void Tell();
  void Finish(bool isConfirmed);
  CatalogItem item;
  Answer handler;
  bool confirmed = false;
};
}
