#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
// The queue's entry of the rating prompt.
class ReviewDialogPopup : public IUIPopup {
 public:
  int GetPriority() const override { return 10; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
};
}
