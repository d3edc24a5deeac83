#include "analytics/CorvaneAnalyticsManager.hpp"
#include "services/analytics/apps_flyer.hpp"
#include "services/cloud_service.hpp"
#include "tests/analytics/analytics.hpp"

namespace cribbage {
struct Maker : AnalyticsTest {
  Json Last() {
    const auto events = AnalyticsEventQueue::Remove(1000);
    return events.empty() ? Json() : Json::parse(events.back())["eventData"];
  }
};

TEST_F(Maker, HearsOfTheStartThoughItsCloudIsDown) {
  services::LocalCloud().SetFaults({.hangsUp = true});
  auto& manager = *new CorvaneAnalyticsManager;
  const auto started = manager.Initialize();
  RunInRealTime([&] { return started.Done(); }, 20);
  EXPECT_FALSE(started.Failed());
  EXPECT_EQ(Last(), (Json{{"SessionType", "Launch"}}));

  const auto campaign = [this](const Json& conversionData) {
    services::TheAppsFlyer().conversionDataReceived.Raise(conversionData);
    const Json last = Last();
    return last.is_null() ? last : last["AttributionSource"];
  };
  EXPECT_EQ(campaign({{"media_source", "x"}}), nullptr);
  EXPECT_EQ(campaign({{"af_status", "Organic"}, {"media_source", "x"}}), "Organic");
  EXPECT_EQ(campaign({{"af_status", "Non-organic"}, {"media_source", "x"}}), "x");
}
}
