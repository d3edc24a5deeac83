#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Another game of the house, full screen.
class FullScreenCrossPromoView : public PresentableCanvas, public IPopupDialog {
 public:
  Ref<Tap> goViaLinkButton, closeButton, backgroundButton;
  FIELDS(PresentableCanvas, goViaLinkButton, closeButton, backgroundButton, dismiss)
  void CloseDialog() override;
  void AnimatorDismiss() override { Dismiss(); }

 protected:
  void FirstFrame() override;

 private:
  Trigger dismiss{"trig-dissmis"};
};

// The same as a block in the free store.
class FreestoreCrossPromoView : public Component {
 public:
  std::vector<Ref<Tap>> executeButtons;
  FIELDS(Component, executeButtons)

 protected:
  void FirstFrame() override;
  void Destroyed() override;

 private:
  bool wasPressed = false;
};
}
