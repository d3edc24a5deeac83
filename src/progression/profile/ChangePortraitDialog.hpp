#pragma once
#include "progression/profile/PlayerProfileAvatarPanel.hpp"
#include "progression/profile/PlayerProfileTabButton.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The player tries on avatars and frames.
class ChangePortraitDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static void Show();
  void CloseDialog() override { AnimatorDismiss(); }
  void AnimatorDismiss() override { Dismiss(); }

  Ref<PlayerProfileAvatarPanel> avatarPanel;
  Ref<Button> applyButton, close;
  Ref<Object> avatarTransform, frameTransform;
  engine::View playerPortraitAvatarItem, playerPortraitFrameItem, lockedItem;
  Ref<PlayerProfileTabButton> avatarTabButton, frameTabButton;
  FIELDS(PresentableCanvas, lockedItem, avatarPanel, applyButton, close, avatarTransform, frameTransform,
         playerPortraitAvatarItem, playerPortraitFrameItem, avatarTabButton, frameTabButton)

 private:
  void Created() override;
  void AddItems();
  engine::Routine RevealItem();
  void Choose(PlayerPortrait portrait);
  void Apply();
  PlayerPortrait chosen;
};
}
