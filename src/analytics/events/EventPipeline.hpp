#pragma once
#include <functional>

#include "analytics/IAnalyticsProvider.hpp"
#include "app/logs/EventLogs.hpp"

namespace cribbage {
// A member of any enumeration: reports need only its name, not the feature that it comes from.
struct EnumMember {
  template <Named E>
  EnumMember(E member) : name(Name(member)), value(int(member)) {}
  std::string_view name;
  int value;
};

// How all events are built and sent. No failure ever reaches the feature that reports.
class EventPipeline {
 public:
  static IAnalyticsProvider& Provider();
  static void LogEvent(const std::string& eventName, const Json& parameters = {});
  static void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters);

  // From keys and values in turn. Null for an odd number of them; a repeated key throws.
  static Json Parameters(const std::vector<Json>& keysAndValues);
  // `reporter` is the method that reports, for the journal.
  static void SafeInvoke(const std::function<void()>& action, const char* reporter = __builtin_FUNCTION());
  static void SafeInvokeOnce(const std::string& eventName, const std::function<void()>& action,
                             const char* reporter = __builtin_FUNCTION());

  static bool IsRunningFTUE();
  static void SetIsRunningFTUE(bool running);

 protected:
  struct Event {
    Event(std::string name, const char* reporter = __builtin_FUNCTION()) : name(std::move(name)), reporter(reporter) {}
    Event(const char* name, const char* reporter = __builtin_FUNCTION()) : name(name), reporter(reporter) {}
    std::string name;
    const char* reporter;
  };
  using Value = std::optional<float>;

  // An event with its parameters, given as keys and values in turn.
  template <class... A>
  static void Send(const Event& event, Value value, const A&... keysAndValues) {
    SafeInvoke([&] { LogEvent(event.name, value, ParametersOf(keysAndValues...)); }, event.reporter);
  }
  // The same, also to a page of the debug console.
  template <class... A>
  static void SendAndShow(EnumAnalyticType page, const Event& event, Value value, const A&... keysAndValues) {
    SafeInvoke(
        [&] {
          const Json parameters = ParametersOf(keysAndValues...);
          AnalyticsLogManager::Instance().AddFBAnalyticsLog(page, event.name, parameters);
          LogEvent(event.name, value, parameters);
        },
        event.reporter);
  }
  template <class... A>
  static Json ParametersOf(const A&... keysAndValues) {
    return sizeof...(A) ? Parameters({ValueOf(keysAndValues)...}) : Json();
  }

 private:
  template <class T>
  static Json ValueOf(const T& value) {
    if constexpr (Named<T>)
      return std::string(Name(value));
    else if constexpr (std::is_same_v<T, EnumMember>)
      return std::string(value.name);
    else if constexpr (std::is_same_v<T, float>)
      return ToJson(value);  // with the digits that a person reads
    else if constexpr (requires { value.has_value(); })
      return value ? ValueOf(*value) : Json();
    else
      return value;
  }
};
}
