#pragma once
#include <string_view>

#include "app/NotificationName.hpp"

namespace cribbage {
// Made only as constants: a slip in a bare text would be silence.
struct NotificationName {
  explicit constexpr NotificationName(std::string_view text) : text(text) {}
  std::string_view text;
  friend bool operator==(std::string_view other, NotificationName name) { return other == name.text; }
};
}
