#pragma once
#include <set>

#include "base/archive.hpp"

namespace cribbage {
// An event that follows from others, or from the days since the first session.
struct AnalyticDefinition {
  std::string eventName;
  std::optional<std::set<std::string>> platforms;    // absent: all
  std::vector<std::vector<std::string>> conditions;  // one list must hold as a whole
  void Fields(Archive& a) { a("eventName", eventName), a("platforms", platforms), a("conditions", conditions); }
};
struct AnalyticsConfiguration {
  static constexpr auto Platform = "Android";
  std::vector<AnalyticDefinition> definitions;
  void Fields(Archive& a) { a("definitions", definitions); }
  static std::shared_ptr<const AnalyticsConfiguration> Get();  // null when it can't be read
};
}
