#pragma once
#include "engine/preferences.hpp"

namespace cribbage {
// FIXME: the tutorial itself is missing; only whether it is over is known.
struct TutorialController {
  static bool IsGuidedTutorial() { return false; }
  static bool IsFinish() { return engine::Preferences::Int("finishKey") == 1; }
  static void SetIsFinish(bool finished) { engine::Preferences::Set("finishKey", int(finished)); }
  static void ReplayTutorial() {}
};
}
