#pragma once
#include "app/PlayFabSessions.hpp"
#include "app/records/PlayFab.hpp"

namespace cribbage {
// What the account counts. A statistic is either a counter, which the back end sums, or a high score.
struct PlayFabStatistics : PlayFabSessions {
  static int GetStatistic(const std::string& key);
  static int GetHighScoreStatistic(const std::string& key);
  static void IncrementStatistic(const std::string& key, int value);
  static void SetHighScoreStatistic(const std::string& key, int value);
  static void GetUserStatistics(PlayFabHandler<GetPlayerStatisticsResult> handler);
  static void UpdateUserStatistics(const std::vector<StatisticUpdate>& statistics, PlayFabHandler<EmptyResult> handler);

  static Utc FirstSessionDateTime();

  static int ExperienceLevel();
  static int64_t ExperiencePoints();
  static void UpdateExperience(int level, int64_t points);
  static void UpdatePlayerExperience();
};
}
