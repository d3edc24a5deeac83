#pragma once
#include <functional>

#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(ChallengesSource, Open, MainMenu, InGame, GameOver, MainMenuButton)  // where it was opened from

// FIXME: no challenges yet, so it is over at once.
struct ChallengesDialog {
  static void Show(ChallengesSource, const std::function<void()>& completionHandler) {
    if (completionHandler) completionHandler();
  }
};
}
