#pragma once
#include "base/date.hpp"
#include "core/rules/Enums.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
// Writes progress as older versions kept it on the device.
struct ParseMigrationTestSupport {
  using Ids = std::vector<std::string>;
  static void AddPurchases(const Ids& ids);
  static void AddChallenges(const Ids& ids);
  static void AddUnlocks(const Ids& itemIds);
  static void ClearUnlockedItems();
  static void SetLegacyLeagueInfo(LeagueType leagueType, int medals);
  static int64_t coinBalance();  // the first question stores what a player began with
  static void SetCoinBalance(int64_t coins);
  static void SetGoldenHands(int hands);
  static void SetLegacyLevel(int level);
  static void SetLegacyAwardedXP(int64_t points);
  static void RecordSessionStart();
  static void RecordSessionStart(Utc date);
  static void RecordGameStatistics(GameMode gameMode, int difficulty, StatisticType statisticType);
  static void RecordHandCount(GameMode gameMode, int difficulty, int count);  // only when it is the best one so far
  static int GetHighScore(const std::string& key);
};
}
