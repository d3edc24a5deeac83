/*
 * Declares the adapters that take the same LogEvent call and pass it on in the form each service
 * wants. AppsFlyer and DeltaDNA keep state between calls; the others have no fields, so their work
 * depends only on the arguments and on shared managers.
 */
#pragma once
#include "analytics/IAnalyticsProvider.hpp"
#include "analytics/providers/DeltaDNAEventFactory.hpp"

// One for each outside service, in its vocabulary.
namespace cribbage {
struct FacebookAnalyticsProvider : IAnalyticsProvider {
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;
};

class AppsFlyerAnalyticsProvider : public IAnalyticsProvider {
 public:
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;

 private:
  // LogEvent calls this for each event it accepts, so it must return cheaply when nothing is due.
  void TrackExperimentalModelEvent();
  // Holds an object with one key per value already sent, mirrored in the preferences.
  std::optional<Json> sentEvents;  // of the model, loaded on first need
};

struct CorvaneAnalyticsProvider : IAnalyticsProvider {
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;
};

struct PlayFabAnalyticsProvider : IAnalyticsProvider {
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;
};

class DeltaDNAAnalyticsProvider : public IAnalyticsProvider {
 public:
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;

 private:
  DeltaDNAEventFactory _deltaDNAEventFactory;
};

struct FirebaseAnalyticsProvider : IAnalyticsProvider {
  void LogEvent(const std::string& eventName, std::optional<float> value, const Json& parameters) override;
};
}
