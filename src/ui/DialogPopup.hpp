#pragma once
#include "ui/PopupManager.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// An entry of the queue that is one dialog: the queue goes on once it has gone, whatever ended it.
class DialogPopup : public IUIPopup {
 public:
  void Initialize(IUIPopupManager& manager) override {
    if (IsDue()) manager.SetPopupWaitList(this);
  }
  std::optional<WaitForDialogResult> ShowPopup() final {
    auto* opened = Open();
    dialog = opened;
    return opened ? std::optional(WaitForDialogResult(*opened)) : std::nullopt;
  }
  void ClosePopup() override {
    if (dialog) dialog->Dismiss();
  }

 protected:
  virtual bool IsDue() { return true; }   // asked as the lobby opens
  virtual PresentableCanvas* Open() = 0;  // null: no longer due

 private:
  Ref<PresentableCanvas> dialog;
};
}
