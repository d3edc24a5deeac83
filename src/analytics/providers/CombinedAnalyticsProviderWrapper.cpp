/*
 * Builds the list of analytics services and passes each event to them one after another, within
 * the caller's own call.
 */
#include "analytics/providers/CombinedAnalyticsProviderWrapper.hpp"

#include "analytics/providers/Providers.hpp"
#include "base/log.hpp"
#include "base/type_name.hpp"

namespace cribbage {
std::unique_ptr<IAnalyticsProvider> CombinedAnalyticsProviderWrapper::ForAllServices() {
  // Filled by push_back, because an initializer list would copy its elements and a unique_ptr
  // can't be copied.
  Providers providers;
  providers.push_back(std::make_unique<FacebookAnalyticsProvider>());
  providers.push_back(std::make_unique<AppsFlyerAnalyticsProvider>());
  providers.push_back(std::make_unique<CorvaneAnalyticsProvider>());
  providers.push_back(std::make_unique<PlayFabAnalyticsProvider>());
  providers.push_back(std::make_unique<DeltaDNAAnalyticsProvider>());
  providers.push_back(std::make_unique<FirebaseAnalyticsProvider>());
  return std::make_unique<CombinedAnalyticsProviderWrapper>(std::move(providers));
}

void CombinedAnalyticsProviderWrapper::LogEvent(const std::string& eventName, std::optional<float> value,
                                                const Json& parameters) {
  for (auto& provider : providers) {
    try {
      provider->LogEvent(eventName, value, parameters);
    } catch (const std::exception& error) {
      // The reference lets typeid see the provider's real class, so the log names the service that
      // failed and not the interface.
      const auto& failed = *provider;
      LogError("Could not log event {} through {}", eventName, TypeName(typeid(failed)));
      LogError("{}", error.what());
    }
  }
}
}
