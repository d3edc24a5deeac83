#pragma once
#include <map>
#include <string>

namespace services {
// Stands in for the crash-reporting service: keeps what goes with every report.
struct CrashReporter {
  std::map<std::string, std::string> userMetadata;
};
inline CrashReporter& TheCrashReporter() {
  static CrashReporter reporter;
  return reporter;
}
}
