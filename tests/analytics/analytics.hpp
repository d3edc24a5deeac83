#pragma once
#include "analytics/AnalyticsManager.hpp"
#include "analytics/AppsFlyerManager.hpp"
#include "analytics/DeltaDNAManager.hpp"
#include "analytics/FirebaseManager.hpp"
#include "cloud/sdk/AnalyticsEventQueue.hpp"
#include "engine/preferences.hpp"
#include "services/analytics/event_journal.hpp"
#include "services/analytics/local_analytics.hpp"
#include "tests/cloud/cloud.hpp"

namespace cribbage {
// All services have started, and nothing was told yet.
struct AnalyticsTest : CloudTest {
  AnalyticsTest() {
    engine::Preferences::Open(folder.path / "preferences.db");
    engine::Preferences::Set("appflyer.sent_events", "finished_tutorial");  // follows from others, and comes once
    AnalyticsEventQueue::Instance(), AppsFlyerManager::Instance(), FirebaseManager::Instance();
    CoroutineHelper::Instance().StartRoutine(DeltaDNAManager::Instance().InitDeltaDNA());
    RunFor(1);
    Told();
  }

  // What was told since the last time: to all services as "AppsFlyer name, Corvane name", or to one of them, or
  // reported by the "game", as "name(value){parameters}".
  std::string Told(std::string_view service = {}) {
    engine::TheWorld().Step(0);
    std::string all;
    const auto entries = services::EventJournal::Read(folder.path);
    const auto add = [&](const std::string& text) { all += (all.empty() ? "" : ", ") + text; };
    for (; read < entries.size(); ++read) {
      auto& entry = entries[read];
      if (entry.service == service)
        add(entry.name + (entry.value ? fmt::format("({})", *entry.value) : "") +
            (entry.parameters.is_null() ? "" : entry.parameters.dump()));
      else if (service.empty() && entry.service != "game")
        add(entry.service + " " + entry.name);
    }
    for (auto& event : AnalyticsEventQueue::Remove(1000))
      if (service.empty()) add("Corvane " + Json::parse(event)["eventName"].get<std::string>());
    return all;
  }
  size_t read = 0;
};
}
