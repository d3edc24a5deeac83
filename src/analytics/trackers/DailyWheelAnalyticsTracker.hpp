#pragma once
#include <map>
#include <string>

namespace cribbage {
// How often the wheel was spun, and what was won since the game was started.
struct DailyWheelAnalyticsTracker {
  static void BeginAnew();  // with the rewards; the spins are counted for ever
  static void AddTotalSpinsCounter(int spins);
  static void AddTotalRewardedCounter(int rewardedSpins);
  static void SetRewardTypeCounts(const std::string& rewardId);  // counts a collected reward: "GH_2"
  static int TotalSpinsCounter();
  static int TotalRewardedSpinsCounter();
  static const std::map<std::string, int>& RewardByTypeCounts();
};
}
