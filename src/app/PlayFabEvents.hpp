#pragma once
#include "base/archive.hpp"

namespace cribbage {
// What the back end is told of the player.
struct PlayFabEvents {
  static void LogEvent(const std::string& name, const Json& parameters = {});
};
}
