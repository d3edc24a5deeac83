#pragma once
#include "core/rules/Enums.hpp"

namespace cribbage {
// FIXME: nobody has power-ups yet.
struct PowerupManager {
  static bool IsUnlocked(PowerupType) { return false; }
};
}
