#pragma once
#include "ads/AdManager.hpp"

namespace cribbage {
// No video is there: one gets two seconds to come. Then `retry` runs, or the player decides about it.
void AwaitVideo(RewardedAdLocation location, std::function<void()> retry);
}
