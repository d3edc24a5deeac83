#include "table/tutorial/GuidedHUDStateController.hpp"

#include "table/tutorial/GuidedTutorialController.hpp"

namespace cribbage {
REGISTER(GuidedHUDStateController)
static constexpr double kFade = .5;

void GuidedHUDStateController::Created() {
  actionAreaButton->clicked = [this] { PressedContinue(); };
  skipTutorialButton->clicked = [this] { PressedSkipButton(); };
  contentCanvasGroup->alpha = 0;
  tapToContinueText->SetActive(false);
  contentCanvasGroup->Add<engine::Group>().blocks = false;
  actionAreaButton->interactable = false;
}

void GuidedHUDStateController::SetActiveTutorialCanvas(bool state, bool isFinish) {
  contentCanvasGroup->Get<engine::Group>()->blocks = state;
  engine::StopTweens(*contentCanvasGroup);
  engine::Fade(*contentCanvasGroup, state ? 1.f : 0.f, kFade);
  if (!isFinish) return;
  skipTutorialButton->interactable = false;
  engine::Fade(skipTutorialButton->Owner(), 0, kFade);
  engine::Pause(1.2).Then([self = Ref(this)] {  // the last hint is still closing
    if (self) self->Owner().SetActive(false);
  });
}
void GuidedHUDStateController::SetActiveContinueText(bool state) {
  actionAreaButton->interactable = state;
  tapToContinueText->SetActive(state);
  if (state) tapToContinueText->Get<Machine>()->Play("TextFade");
}

void GuidedHUDStateController::PressedContinue() {
  actionAreaButton->interactable = false;
  Owner().Get<GuidedTutorialController>()->FinishCurrentStep();
}
void GuidedHUDStateController::PressedSkipButton() {
  actionAreaButton->interactable = false;
  Owner().Get<GuidedTutorialController>()->SkipTutorial();
}
}
