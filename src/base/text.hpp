#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace base {
// All parts, empty ones too: one more than there are separators.
inline std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts(1);
  for (const char c : text) c == separator ? void(parts.emplace_back()) : parts.back().push_back(c);
  return parts;
}
}
