#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(AttributionEventType, FTUE_GameOver = 1)

// This platform lets an app measure its campaigns without asking, and has nothing to be told.
struct AttributionManager {
  static constexpr bool IsAuthorized = true;
  static void TrackEvent(AttributionEventType) {}
};
}
