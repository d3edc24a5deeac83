#pragma once
#include <string>

#include "core/rules/Enums.hpp"

namespace cribbage {
// FIXME: tracks nothing until the back end keeps statistics.
struct DynamicStatisticsTrackingManager {
  static std::string GameTrackerName(GameMode mode) { return std::string(Name(mode)); }
  static void ActivateTracker(const std::string&) {}
};
}
