#include "table/tutorial/HowToPlayDialogController.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(HowToPlayDialogController)
static constexpr auto kTypePopup = "HowToPlay";  // for the reports

void HowToPlayDialogController::FirstFrame() {
  HowToPlayBase::FirstFrame();
  nextButton->clicked = [this] { NextSlideView(); };
  skipButton->clicked = [this] { OnSkipTutorialPressed(); };
  SetSlideActive(true);
}

void HowToPlayDialogController::SetSlideActive(bool active) {
  constexpr float kFade = .3f, kPaleDot = .35f;
  const auto slide = howtoPlaySlide.at(currentSlideIndex);
  slide->SetActive(true);
  engine::StopTweens(*slide);
  engine::Fade(*slide, active ? 1.f : 0.f, kFade).Then([slide, active] { slide->SetActive(active); });
  howToPlayPaginators.at(currentSlideIndex)->alpha = active ? 1.f : kPaleDot;
}

void HowToPlayDialogController::NextSlideView() {
  const size_t last = howtoPlaySlide.size() - 1;
  if (currentSlideIndex == last) {
    AnalyticsManager::Log_FTUE_HowToPlaySlideViewed(kTypePopup, "Finish");
    return CloseDialog();
  }
  SetSlideActive(false);
  ++currentSlideIndex;
  SetSlideActive(true);
  AnalyticsManager::Log_FTUE_HowToPlaySlideViewed(kTypePopup, std::to_string(currentSlideIndex));
  if (currentSlideIndex == last) nextButton->SetText(textForFinishTutorial);
}
void HowToPlayDialogController::OnSkipTutorialPressed() {
  AnalyticsManager::Log_HowToPlaySlideSkipped(kTypePopup, std::to_string(currentSlideIndex));
  CloseDialog();
}

std::optional<WaitForDialogResult> HowToPlayPopup::ShowPopup() {
  dialog = engine::Open<HowToPlayDialogController>("HowToPlayDialog");
  return WaitForDialogResult(*dialog);
}
void HowToPlayPopup::ClosePopup() {
  if (dialog) dialog->CloseDialog();
}
}
