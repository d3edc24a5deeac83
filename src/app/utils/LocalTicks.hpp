#pragma once
#include <string>

#include "engine/time.hpp"

namespace cribbage {
// Moments of local time as older versions store them: in ticks of 100 ns since the year 1.
struct LocalTicks {
  static int64_t Of(engine::Local time);
  static engine::Local TimeOf(int64_t ticks);
  static std::string Now() { return std::to_string(Of(engine::TheClock().LocalNow())); }
};
}
