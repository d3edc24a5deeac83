#pragma once
#include "base/enums.hpp"
#include "engine/task.hpp"

namespace cribbage {
ENUMERATION(PromptLocationsEnum, None, BeforeGameSummary, AfterGameSummary)  // flags

// Offers another lesson to players who lose.
struct ABTestTutorialSuggestionPopup {
  static PromptLocationsEnum ActivePromptLocations();
  static engine::Task<bool> ShowTutorialSuggestionPopupIfNeeded(PromptLocationsEnum location);  // true: it has started
};
}
