#pragma once
#include "app/records/DynamicStatisticsTracker.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
// Trackers with a name, each counting from its own start. They belong to the account.
struct DynamicStatisticsTrackingManager {
  static constexpr auto ALL_TIME = "allTime", TOURNAMENT = "tournament", LEVEL = "level", CHALLENGE = "challenge",
                        DAILY_GOAL = "dailyGoal", IAP = "iap";
  using Trackers = std::map<std::string, DynamicStatisticsTracker>;

  static void Observe();                                        // what all of them count
  static void ActivateTracker(const std::string& trackerName);  // begins anew
  static const DynamicStatisticsTracker* GetTracker(const std::string& trackerName, bool fallbackToAllTime);
  static void RemoveTracker(const std::string& trackerName);
  static const Trackers& ActiveTrackers();
  static std::string GameTrackerName(GameMode mode) { return "game_" + std::string(Name(mode)); }
};
}
