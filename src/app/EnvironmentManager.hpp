#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(BackendEnvironment, Dev, Live)

// Which back end this device talks to: its own choice, else the live one, in debug builds the development one.
struct EnvironmentManager {
  static BackendEnvironment GetBackendEnvironment();
  static void SetBackendEnvironment(BackendEnvironment environment);
};
}
