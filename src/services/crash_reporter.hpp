#pragma once
#include <deque>
#include <map>
#include <string>

namespace services {
// Stands in for the crash-reporting service: keeps what goes with every report.
struct CrashReporter {
  using Metadata = std::map<std::string, std::string>;
  Metadata userMetadata;
  std::deque<std::pair<std::string, Metadata>> breadcrumbs;  // what happened last
  void LeaveBreadcrumb(std::string name, Metadata metadata = {}) {
    constexpr size_t kMost = 25;
    breadcrumbs.emplace_back(std::move(name), std::move(metadata));
    if (breadcrumbs.size() > kMost) breadcrumbs.pop_front();
  }
};
inline CrashReporter& TheCrashReporter() {
  static CrashReporter reporter;
  return reporter;
}
}
