#pragma once
#include <functional>

#include "progression/LeagueManager.hpp"

namespace cribbage {
// FIXME: no dialog yet; the handler hears at once that it is closed.
struct DifficultyUnlockedDialog {
  static bool Show(LeagueType, const std::function<void(bool)>& closed) {
    if (closed) closed(false);
    return false;
  }
};
}
