#pragma once
#include <optional>

#include "base/archive.hpp"

namespace cribbage {
// Takes an event to one outside service, or decides that it doesn't concern it. Parameters are an object, or null
// for none.
class IAnalyticsProvider {
 public:
  virtual ~IAnalyticsProvider() = default;
  virtual void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) = 0;
};
}
