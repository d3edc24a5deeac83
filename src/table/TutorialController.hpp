#pragma once
#include "engine/preferences.hpp"

namespace cribbage {
// FIXME: the guided first game is missing; until it is there, it counts as finished.
struct TutorialController {
  static bool IsGuidedTutorial() { return false; }
  static bool IsStartedFromMenu() { return false; }
  static bool IsFinish() { return engine::Preferences::Int("finishKey", 1) == 1; }
  static void SetIsFinish(bool finished) { engine::Preferences::Set("finishKey", int(finished)); }
  static void ReplayTutorial() { ShowTutorialHowToPlaySlides(); }
  static void ShowTutorialHowToPlaySlides();
};
}
