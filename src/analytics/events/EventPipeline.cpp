/*
 * Sends each event down two paths: first to the event journal, with parameters that have gone
 * through WithoutPerson, then to the combined provider, with the parameters as given. SafeInvoke
 * puts a guard around an action and notes the name of its reporter in a variable of this file,
 * from which LogEvent takes it for the journal. LogEvent has no guard of its own, so code that
 * calls it directly belongs inside SafeInvoke.
 */
#include "analytics/events/EventPipeline.hpp"

#include "analytics/providers/CombinedAnalyticsProviderWrapper.hpp"
#include "analytics/providers/EventNames.hpp"
#include "app/StorageManager.hpp"
#include "services/analytics/event_journal.hpp"

namespace cribbage {
static const char* reportingMethod = "";

IAnalyticsProvider& EventPipeline::Provider() {
  // Made on first use and released from its owner, so it is not destroyed at exit and the
  // reference stays valid.
  static auto& provider = *CombinedAnalyticsProviderWrapper::ForAllServices().release();
  return provider;
}
void EventPipeline::LogEvent(const std::string& eventName, const Json& parameters) {
  LogEvent(eventName, std::nullopt, parameters);
}
void EventPipeline::LogEvent(const std::string& eventName, Value value, const Json& parameters) {
  services::TheEventJournal().Add("game", eventName, value, EventNames::WithoutPerson(eventName, parameters),
                                  reportingMethod);
  Provider().LogEvent(eventName, value, parameters);
}

Json EventPipeline::Parameters(const std::vector<Json>& keysAndValues) {
  // An odd count gives null instead of throwing, so the caller's event still goes out, without
  // parameters.
  if (keysAndValues.size() % 2) {
    LogError("AnalyticsManager Error: Parameters requires an even number of arguments!");
    return nullptr;
  }
  Json parameters = Json::object();
  for (size_t i = 0; i < keysAndValues.size(); i += 2) {
    const auto& key = keysAndValues[i].get_ref<const std::string&>();
    if (parameters.contains(key)) throw std::invalid_argument("the parameter " + key + " occurs twice");
    parameters[key] = keysAndValues[i + 1];
  }
  return parameters;
}

void EventPipeline::SafeInvoke(const std::function<void()>& action, const char* reporter) {
  // Calls can nest, as with a Send inside a SafeInvoke, so the outer name is kept and put back
  // afterwards.
  const char* outer = std::exchange(reportingMethod, reporter);
  Guarded(reporter, action);
  reportingMethod = outer;
}
void EventPipeline::SafeInvokeOnce(const std::string& eventName, const std::function<void()>& action,
                                   const char* reporter) {
  // The flag depends on the event name alone, so callers that use the same name share one sending.
  const auto flag = "log_" + eventName;
  if (StorageManager::LocalFlag(flag)) return;
  StorageManager::SetLocalFlag(flag, true);  // before: a failure is not tried again
  SafeInvoke(action, reporter);
}

bool EventPipeline::IsRunningFTUE() { return StorageManager::LocalFlag("IsRunningFTUE"); }
void EventPipeline::SetIsRunningFTUE(bool running) { StorageManager::SetLocalFlag("IsRunningFTUE", running); }
}
