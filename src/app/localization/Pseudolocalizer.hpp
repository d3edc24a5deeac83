#pragma once
#include <string>
#include <string_view>

namespace cribbage {
// Makes a text look foreign yet readable, so that what was never translated stands out.
struct Pseudolocalizer {
  static std::string PseudolocalizeString(std::string_view text);
};
}
