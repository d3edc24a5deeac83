#pragma once
#include <optional>

namespace cribbage {
// The debug console's switch that turns this installation into a test build.
struct TestFlightUtility {
  static std::optional<bool> IsTestFlightBuildOverride();
  static void SetIsTestFlightBuildOverride(std::optional<bool> value);
  static bool IsTestFlightBuild() { return IsTestFlightBuildOverride().value_or(false); }
};
}
