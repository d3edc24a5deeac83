#pragma once
#include "app/records/ItemInstance.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// The lobby's entry for special offers: those that are due, one after the other, or a certain one.
class TimedSpecialOfferPopup : public IUIPopup {
 public:
  TimedSpecialOfferPopup() = default;
  explicit TimedSpecialOfferPopup(ItemInstance offer) : singleOfferForShow(std::move(offer)) {}
  int GetPriority() const override { return 10; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 private:
  std::optional<ItemInstance> singleOfferForShow;
};

// Those that follow when a store closes.
class SpecialOfferAfterStoreDialog : public TimedSpecialOfferPopup {
 public:
  int GetPriority() const override { return 11; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
};
}
