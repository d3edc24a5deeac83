#pragma once
#include "ads/AdManager.hpp"
#include "engine/only_while.hpp"

namespace cribbage {
using engine::OnlyWhile;

struct VideoAnswers {
  std::function<void()> earned{};                // the player's, whatever became of the screen: no `this` in here
  std::function<void(bool watched)> shown{};     // for the screen, after that; always comes
  std::function<void(bool recovered)> waited{};  // there was none at first: whether one has come after all
};
// Shows a video that brings a reward. One that isn't there gets two seconds to come, then the player decides.
//   WatchVideo(kPlace, {.earned = [] { .. }, .shown = OnlyWhile(*this, [this](bool watched) { .. })});
void WatchVideo(RewardedAdLocation place, VideoAnswers answers);
}
