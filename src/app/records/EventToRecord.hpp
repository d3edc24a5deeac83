#pragma once
#include "base/archive.hpp"

namespace cribbage {
// An event that the back end wants the game to report.
struct EventToRecord {
  std::string eventName;
  Json parameters;
  void Fields(Archive& a) { a("eventName", eventName), a("parameters", parameters); }
};
}
