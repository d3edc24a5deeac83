#pragma once
#include <variant>

#include "base/archive.hpp"
#include "engine/task.hpp"

namespace services {
ENUMERATION(FirebaseStatus, Available, UnavailableDisabled, UnavailableMissing, UnavailableUpdateRequired,
            UnavailableOther)

struct FirebaseParameter {
  std::string name;
  std::variant<int64_t, double, std::string> value;
};

class Firebase {
 public:
  // The names of its own events and parameters.
  static constexpr auto EventLevelUp = "level_up", EventAdImpression = "ad_impression";
  static constexpr auto ParameterLevel = "level", ParameterAdFormat = "ad_format", ParameterAdPlatform = "ad_platform",
                        ParameterAdSource = "ad_source", ParameterAdUnitName = "ad_unit_name",
                        ParameterCurrency = "currency", ParameterValue = "value";
  virtual ~Firebase() = default;
  virtual engine::Task<FirebaseStatus> CheckAndFixDependencies() = 0;
  virtual void SetAnalyticsCollectionEnabled(bool enabled) = 0;
  virtual void LogEvent(const std::string& name, const std::vector<FirebaseParameter>& parameters) = 0;
};
Firebase& TheFirebase();
}
