#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Shows once, again and again, what the golden hand does.
class GoldenHandTutorialDialog : public PresentableCanvas {
 public:
  static void Show(std::function<void()> handler);  // at once when it was seen, or is of no use yet
  static bool HasShownTutorial();
  static void SetHasShownTutorial(bool shown);
  void HasLooped() {
    if (dismissClickArea) dismissClickArea->Owner().SetActive(true);
  }
  void Dismiss() override;

  Ref<Tap> dismissClickArea;
  Ref<Button> done;
  FIELDS(PresentableCanvas, dismissClickArea, done)

 protected:
  void FirstFrame() override;
};
}
