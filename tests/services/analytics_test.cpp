#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "services/analytics/apps_flyer.hpp"
#include "services/analytics/delta_dna.hpp"
#include "services/analytics/event_journal.hpp"
#include "services/analytics/facebook_events.hpp"
#include "services/analytics/firebase.hpp"
#include "services/analytics/local_analytics.hpp"
#include "tests/engine/run.hpp"

namespace services {
static std::string Told() {  // service:name(value)parameters, in order
  engine::TheWorld().Step(0);
  std::string all;
  for (auto& entry : EventJournal::Read(engine::DataFolder())) {
    all += fmt::format("{}:{}", entry.service, entry.name);
    if (entry.value) all += fmt::format("({})", *entry.value);
    if (!entry.parameters.is_null()) all += entry.parameters.dump();
    all += "\n";
  }
  return all;
}

struct AnalyticsServices : testing::Test {
  AnalyticsServices() { engine::SetDataFolder(folder.path); }
  base::TemporaryFolder folder;
};

TEST_F(AnalyticsServices, TheJournalKeepsWhatTheyWereHanded) {
  TheFacebookEvents().LogAppEvent("a", 2.5f, {{"x", 1}});
  TheFacebookEvents().LogPurchase(Money::Parse("4.99"), "USD", {{"Location", "store"}});
  TheAppsFlyer().SendEvent("b", nullptr);
  TheDeltaDna().RecordTransaction(
      {.name = "IAP", .productsSpent = {.realCurrency = TheDeltaDna().Convert("JPY", Money(500))}});
  TheFirebase().LogEvent("c", {{"n", int64_t(3)}, {"t", "three"}});
  EXPECT_EQ(Told(), R"(Facebook:a(2.5){"x":1}
Facebook:purchase{"amount":"4.99","currency":"USD","Location":"store"}
AppsFlyer:b
DeltaDNA:transaction{"transactionName":"IAP","productsReceived":{"virtualCurrencies":[],"items":[]},"productsSpent":{"virtualCurrencies":[],"items":[],"realCurrency":{"realCurrencyType":"JPY","realCurrencyAmount":500}}}
Firebase:c{"n":3,"t":"three"}
)");
}

TEST_F(AnalyticsServices, TheJournalStopsGrowingAndKeepsTheNewest) {
  int told = 0;
  const auto tell = [&](int64_t events) {
    for (; events > 0; --events) TheFacebookEvents().LogAppEvent(std::to_string(++told), {}, nullptr);
    engine::TheWorld().Step(0);
    return EventJournal::Read(folder.path);
  };
  EXPECT_EQ(tell(EventJournal::Kept).size(), EventJournal::Kept);
  for (int i = 0; i < 3; ++i) {
    const auto kept = tell(10);
    EXPECT_EQ(kept.size(), EventJournal::Kept);
    EXPECT_EQ(kept.back().name, std::to_string(told));
  }
}

TEST_F(AnalyticsServices, AnInvitationBringsItsParametersBack) {
  std::string link;
  TheAppsFlyer().SetInviteLinkTemplate("t 1");
  TheAppsFlyer().GenerateInviteLink(
      {{"deep_link_value", "friendly_game"}, {"pwf_room_id", "4 & 2"}}, [&](auto& made) { link = made; }, [](auto&) {});
  RunUntil([&] { return !link.empty(); });
  LocalAnalytics::Open(link);
  const Json expected = {{"deep_link_value", "friendly_game"}, {"pwf_room_id", "4 & 2"}};
  EXPECT_EQ(TheAppsFlyer().DeepLinkParameters(), expected);
  TheAppsFlyer().ClearDeepLinkParameters();
  EXPECT_TRUE(TheAppsFlyer().DeepLinkParameters().is_null());
  for (auto* odd : {"", "x?", "x?a", "x?a=", "x?a=%", "x?&&=%4"}) LocalAnalytics::Open(odd);
}

TEST_F(AnalyticsServices, FaultsComeWhenTheyAreAskedFor) {
  LocalAnalytics::faults = {{"Facebook", {.throwsEvery = 2}}, {"DeltaDNA", {.readyAfter = 5}}};
  TheFacebookEvents().LogAppEvent("first", {}, nullptr);
  EXPECT_ANY_THROW(TheFacebookEvents().LogAppEvent("second", {}, nullptr));
  TheDeltaDna().Upload();
  RunFor(4);
  EXPECT_TRUE(TheDeltaDna().IsUploading());
  RunFor(2);
  EXPECT_FALSE(TheDeltaDna().IsUploading());
  LocalAnalytics::faults.clear();
}
}
