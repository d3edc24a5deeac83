#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Explains a feature. Its states hear trig-show and trig-dissmis and end with UIAnimationPopupState, as in
// HowToPlayFrame.view.
class HowToPlayBase : public PresentableCanvas, public IPopupDialog {
 public:
  void Close();
  void CloseDialog() override;  // tells the handler now, and once more when the dialog has gone
  void AnimatorDismiss() override { Dismiss(); }

  Ref<Button> done;
  FIELDS(PresentableCanvas, Optional(done), show, dismiss)

 protected:
  void FirstFrame() override;

 private:
  Trigger show{"trig-show"}, dismiss{"trig-dissmis"};
  bool isClosing = false;
};
}
