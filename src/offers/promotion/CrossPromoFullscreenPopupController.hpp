#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
// Another game of the house, if it is time for it. The handler hears when that is over.
class CrossPromoFullscreenPopupController : public IUIPopup {
 public:
  explicit CrossPromoFullscreenPopupController(std::function<void()> completionHandler = {})
      : completionHandler(std::move(completionHandler)) {}
  int GetPriority() const override { return 20; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 private:
  std::function<void()> completionHandler;
};
}
