/*
 * Counts what the daily wheel gives. The two spin counters live in the preferences and grow by
 * reading, adding and writing back. The rewards by type live in one map in memory, which
 * SetRewardTypeCounts fills and BeginAnew empties, so they do not outlast the process.
 */
#include "analytics/trackers/DailyWheelAnalyticsTracker.hpp"

#include <charconv>

#include "engine/preferences.hpp"

namespace cribbage {
static constexpr auto TotalSpinsCounterKey = "TotalSpinsCounter",
                      TotalRewardedSpinsCounterKey = "TotalRewardedSpinsCounter";
using engine::Preferences;

static void Increase(const char* key, int by) { Preferences::Set(key, Preferences::Int(key) + by); }
void DailyWheelAnalyticsTracker::AddTotalSpinsCounter(int spins) { Increase(TotalSpinsCounterKey, spins); }
void DailyWheelAnalyticsTracker::AddTotalRewardedCounter(int spins) { Increase(TotalRewardedSpinsCounterKey, spins); }
int DailyWheelAnalyticsTracker::TotalSpinsCounter() { return Preferences::Int(TotalSpinsCounterKey); }
int DailyWheelAnalyticsTracker::TotalRewardedSpinsCounter() { return Preferences::Int(TotalRewardedSpinsCounterKey); }

static std::map<std::string, int>& Counts() {
  static std::map<std::string, int> counts;
  return counts;
}
void DailyWheelAnalyticsTracker::BeginAnew() { Counts().clear(); }
// Returns the live map, so the caller sees later additions and clearing.
const std::map<std::string, int>& DailyWheelAnalyticsTracker::RewardByTypeCounts() { return Counts(); }

// The number behind the first "_"; coins without one come by twenty.
static int CountIn(std::string_view rewardId) {
  const size_t bar = rewardId.find('_');
  if (bar == rewardId.npos) return rewardId.find("Coin") != rewardId.npos ? 20 : 0;
  // Without a second "_" the length is huge, and substr cuts it at the end: "PD_5" gives "5", as
  // does "PD_5_x".
  const auto part = rewardId.substr(bar + 1, rewardId.find('_', bar + 1) - bar - 1);
  int count = 0;
  const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), count);
  // The whole part must be a number that fits: "5x" gives 0.
  return error == std::errc() && end == part.data() + part.size() ? count : 0;
}
// Adds to the count despite its name. The first mark found decides, and an id with none changes
// nothing.
void DailyWheelAnalyticsTracker::SetRewardTypeCounts(const std::string& rewardId) {
  static constexpr std::pair<const char*, const char*> types[] = {
      {"Coin", "Coins"}, {"GH", "GoldenHand"}, {"PD", "PointDoubler"}, {"Undo", "Undo"}};
  for (auto& [mark, type] : types)
    if (rewardId.find(mark) != rewardId.npos) return void(Counts()[type] += CountIn(rewardId));
}
}
