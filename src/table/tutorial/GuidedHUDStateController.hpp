#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Dims the table around what the guide speaks of, takes the tap that goes on, and lets the player leave the lesson.
class GuidedHUDStateController : public Component {
 public:
  void SetActiveTutorialCanvas(bool state, bool isFinish);
  void SetActiveContinueText(bool state);
  void PressedContinue();
  void PressedSkipButton();

 private:
  void Created() override;
  Ref<Object> contentCanvasGroup, tapToContinueText;
  Ref<Tap> actionAreaButton;
  Ref<Button> skipTutorialButton;
  FIELDS(Component, contentCanvasGroup, tapToContinueText, actionAreaButton, skipTutorialButton)
};
}
