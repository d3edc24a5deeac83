#pragma once
#include "progression/ui/UnlockDialog.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// Tells in the lobby that the player's level has opened a mode.
class GameModeUnlockPopupController : public IUIPopup {
 public:
  bool IsMainPriority() const override { return false; }
  int GetPriority() const override { return 1; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 private:
  Ref<UnlockDialog> dialog;
};
}
