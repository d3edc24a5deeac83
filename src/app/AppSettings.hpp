#pragma once
#include <string>
#include <string_view>

#include "base/archive.hpp"

namespace cribbage {
// What a build is given from outside: addresses, identifiers, the device it reports itself as. They stand in
// assets/config/settings.json; tests and start arguments may set others.
struct AppSettings {
  static const Json& Get(std::string_view name);  // null for an unknown one
  static std::string Text(std::string_view name);
  static void Set(std::string_view name, Json value);
};
}
