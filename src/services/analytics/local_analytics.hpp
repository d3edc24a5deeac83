#pragma once
#include <limits>
#include <map>
#include <string>

#include "base/archive.hpp"

namespace services {
// The four services of this machine: what they are handed stands in the journal.
struct LocalAnalytics {
  static constexpr double Never = std::numeric_limits<double>::infinity();
  struct Faults {
    double readyAfter = 0;  // seconds after it was started
    int throwsEvery = 0;    // so many calls
  };
  static constexpr const char* services[] = {"Facebook", "AppsFlyer", "DeltaDNA", "Firebase"};
  static std::map<std::string, Faults> faults;              // by service
  static void Disturb(const std::string& serviceAndFault);  // "Firebase:slow", "silent" or "failing"

  static std::string campaign;              // that brought the installation; empty: it came by itself
  static void Open(std::string_view link);  // the game is opened with an invitation
};
}
