#pragma once
#include <memory>
#include <vector>

#include "analytics/IAnalyticsProvider.hpp"

namespace cribbage {
// Hands every event to all providers, in their order. One that fails is logged, and the others still get it.
class CombinedAnalyticsProviderWrapper : public IAnalyticsProvider {
 public:
  using Providers = std::vector<std::unique_ptr<IAnalyticsProvider>>;
  explicit CombinedAnalyticsProviderWrapper(Providers providers) : providers(std::move(providers)) {}
  static std::unique_ptr<IAnalyticsProvider> ForAllServices();
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;

 private:
  const Providers providers;
};
}
