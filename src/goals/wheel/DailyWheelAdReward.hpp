#pragma once
#include <functional>

namespace cribbage {
// A spin that a video pays for.
struct DailyWheelAdReward {
  // The spin is the player's once he has watched, whatever became of the screen; `shown` always comes.
  static void WatchVideoAd(std::function<void()> spinCallback, std::function<void(bool watched)> shown);
};
}
