/*
 * Reports ad income as it arrives. Each notification leads to Track, which drops impressions
 * without positive revenue, tells Firebase about the rest, and then checks for AppsFlyer whether
 * the total or a format's average has reached a milestone. The sums come from StatisticsManager
 * and must already include the impression, because the earlier total is found by subtracting it.
 */
#include "analytics/trackers/AdRevenueTracker.hpp"

#include "analytics/AppsFlyerManager.hpp"
#include "analytics/FirebaseManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
namespace {
// In cents.
constexpr int RevMilestones[] = {25, 50, 75, 100, 200, 300, 400, 500, 600, 700, 800, 900, 1000, 1250, 1500, 1750, 2000};

// What a thousand impressions bring, told once after so many.
struct Cpm {
  std::string_view format, name;
  int averageOver;
  // Must ascend, as the check stops at the first one not reached.
  std::array<int, 7> milestones;
};
// Track picks these by position, so rewarded must stay first and interstitial second.
constexpr Cpm cpms[] = {{"REWARDED", "rewarded", 5, {20, 35, 55, 80, 110, 145, 195}},
                        {"INTER", "interstitial", 15, {10, 15, 20, 30, 45, 70, 100}}};

void TellFirebase(const AdRevenue& impression) {
  using services::Firebase;
  FirebaseManager::Instance().LogEvent(Firebase::EventAdImpression,
                                       {{Firebase::ParameterAdFormat, impression.adFormat},
                                        {Firebase::ParameterAdPlatform, "ApplovinMax"},
                                        {Firebase::ParameterAdSource, impression.networkName},
                                        {Firebase::ParameterAdUnitName, impression.adUnitId},
                                        {Firebase::ParameterCurrency, "USD"},
                                        {Firebase::ParameterValue, impression.revenue.Real()}});
}

void TrackTotal(Money revenue) {
  const Money total(StatisticsManager::AdRevenueTotal()), previous = total - revenue;
  for (const int cents : RevMilestones) {
    // Converted to Money before dividing, since 25 / 100 in integers would be 0.
    const Money milestone = Money(cents) / 100;
    if (milestone < previous || milestone > total) continue;
    LogInfo("Total revenue crossed {} threshold", cents);
    AppsFlyerManager::TrackEvent(fmt::format("mon_adRev_{:04}", cents));
  }
}

void TrackCpmAppsFlyer(const Cpm& cpm, Money revenue, int watched) {
  LogInfo("about to TrackCpm for ad format: {}, cnt: {}, avgOver: {}, rev: {}", cpm.name, watched + 1, cpm.averageOver,
          revenue.Text());
  // Equality, not "at least", makes this happen at one count only: when watched is 4 for rewarded
  // or 14 for interstitial.
  if (watched + 1 != cpm.averageOver) return;
  for (const int milestone : cpm.milestones) {
    // Revenue of $0.20 over 5 gives 0.20 * 1000 / 5 = 40, so 20 and 35 are told and 55 ends the
    // loop.
    if (Money(milestone) > revenue * Money(1000) / cpm.averageOver) return;
    LogInfo("{} revenue crossed {} threshold", cpm.name, milestone);
    AppsFlyerManager::TrackEvent(fmt::format("mon_{}_cpm_{:03}", cpm.name, milestone));
  }
}
}

void AdRevenueTracker::StartTracking() {
  // Never deleted, so the registered observer stays valid until the process ends.
  static auto& tracker = *new AdRevenueTracker;
  NotificationManager::AddObserver(&tracker, AdRevenueNotification,
                                   [](const Notification& note) { tracker.Track(note.Data<AdRevenue>()); });
}

// Other formats, such as BANNER, still count towards Firebase and the total, but have no average.
void AdRevenueTracker::Track(const AdRevenue* impression) {
  if (!impression || impression->revenue <= Money()) return LogWarning("Invalid ad revenue event. Skipping");
  TellFirebase(*impression);
  const auto& format = impression->adFormat;
  AppsFlyerLogCommand::Instance().AddLog(
      fmt::format("Tracking ad revenue to AppsFlyer[{}]: {}", format, impression->revenue.Text()));
  TrackTotal(impression->revenue);
  if (format == "REWARDED")
    TrackCpmAppsFlyer(cpms[0], Money(StatisticsManager::AdRevenueRewarded()), StatisticsManager::RvWatched());
  else if (format == "INTER")
    TrackCpmAppsFlyer(cpms[1], Money(StatisticsManager::AdRevenueInterstitial()),
                      StatisticsManager::InterstitialsWatched());
  else
    LogInfo("Skipping TrackCpm call. Unsupported ad format: {}", format);
}
}
