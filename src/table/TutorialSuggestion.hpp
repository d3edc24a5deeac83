#pragma once
#include "engine/task.hpp"

namespace cribbage {
// Offers the tutorial again after some losses.
// FIXME: never offers anything until the tutorial is built.
struct TutorialSuggestion {
  enum Location { BeforeGameSummary = 1, AfterGameSummary };
  static engine::Task<bool> Prompt(Location) { return engine::Finished(false); }  // true: the tutorial has started
};
}
