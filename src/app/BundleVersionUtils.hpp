#pragma once
#include <cstdint>
#include <string_view>

namespace cribbage {
// Versions as numbers: 1.10 is above 1.9. The second and third parts have 8 bits, so 1.256 equals 2.0.
struct BundleVersionUtils {
  static uint64_t BundleVersionToInt(std::string_view version);  // throws for a part that is no number
  static bool DoesVersionMeetMinimum(std::string_view version, std::string_view minimum) {
    return BundleVersionToInt(version) >= BundleVersionToInt(minimum);
  }
  static bool DoesVersionEqual(std::string_view version, std::string_view target) {
    return BundleVersionToInt(version) == BundleVersionToInt(target);
  }
};
}
