#pragma once
#include "table/powerups/PowerupButton.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Lets the player use his first golden hand: it costs nothing.
class GoldenHandIntroDialog : public PresentableCanvas {
 public:
  static void Show(PowerupButton& goldenHandButton, std::function<void()> handler);
  void GoldenHandTapped();

 private:
  void Sample() override { tapCount = 1; }
  void FirstFrame() override;
  Ref<Button> trigger;
  Ref<Object> arrowButtonTransform;
  FIELDS(PresentableCanvas, trigger, arrowButtonTransform)
  Ref<PowerupButton> goldenHandButton;
  int tapCount = 0;
};
}
