#pragma once
#include <optional>

#include "base/money.hpp"

namespace services {
// The social network's app events.
class FacebookEvents {
 public:
  virtual ~FacebookEvents() = default;
  virtual bool IsInitialized() const = 0;
  virtual void LogAppEvent(const std::string& name, std::optional<float> valueToSum, const Json& parameters) = 0;
  virtual void LogPurchase(Money amount, const std::string& currency, const Json& parameters) = 0;
};
FacebookEvents& TheFacebookEvents();
}
