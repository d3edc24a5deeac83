#pragma once
#include <string>

namespace cribbage {
// Moments of local time as older versions store them: in ticks of 100 ns since the year 1.
struct LocalTicks {
  static std::string Now();
  static bool AreOfToday(const std::string& stored);  // false for an empty text
};
}
