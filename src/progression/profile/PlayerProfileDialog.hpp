#pragma once
#include "app/NotificationName.hpp"
#include "progression/profile/PlayerProfileTabButton.hpp"
#include "ui/PopupManager.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The player's own page.
class PlayerProfileDialog : public PresentableCanvas, public IPopupDialog {
 public:
  // A step of the profile's tutorial was done; data: none.
  static constexpr NotificationName FinishStep{"ProfileFTUEController_FinishStep"};
  static PlayerProfileDialog* Show(std::function<void()> _callback = {});
  void CloseDialog() override;
  void AnimatorDismiss() override;

  Ref<PlayerProfileTabButton> infoTabPanel, optionsTabPanel, achieveTabPanel;
  Ref<Button> close;
  FIELDS(PresentableCanvas, infoTabPanel, optionsTabPanel, achieveTabPanel, close)

 protected:
  void FirstFrame() override;

 private:
  void Fill();
  void ShowFigures();
  engine::Routine ShowNewTrophies();
  void TryToShowObording();
  bool hasNewTrophies = false;
};

class PlayerProfilePopupController : public IUIPopup {
 public:
  int GetPriority() const override { return 12; }
  void Initialize(IUIPopupManager&) override {}
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;

 private:
  Ref<PlayerProfileDialog> playerProfileDialog;
};
}
