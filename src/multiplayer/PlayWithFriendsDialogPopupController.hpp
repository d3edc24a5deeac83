#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
// An invitation opens the dialog with the friend's room in it.
class PlayWithFriendsDialogPopupController : public IUIPopup {
 public:
  bool IsMainPriority() const override { return true; }
  int GetPriority() const override { return 100; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;
};
}
