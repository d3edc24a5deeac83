#include <gtest/gtest.h>

#include "engine/preferences.hpp"
#include "progression/DailyLaunchStatisticsManager.hpp"

namespace cribbage {
using Launches = DailyLaunchStatisticsManager;
static engine::Utc At(const std::string& time) {  // "08T12:30" of a month
  engine::Utc date{};
  EXPECT_TRUE(engine::FromIso("2026-06-" + time + ":00Z", date));
  return date;
}
static std::string TextOf(const Launches::Times& times) {
  std::string text;
  for (auto time : times) text += engine::ToIso(time).substr(8, 8) + " ";
  return text;
}
static void StartWith(const char* saved) {
  engine::Preferences::Set(Launches::SAVE_NAME, saved);
  engine::TheClock().Set(At("08T20:10"));
  static Launches launches;
  launches.Initialize().Forget();
}

TEST(LaunchStatistics, CountEachStart) {
  engine::TheClock().SetZone(std::chrono::minutes(150));
  StartWith("5:20:0|2:8:30");
  EXPECT_EQ(engine::Preferences::Text(Launches::SAVE_NAME), "2:8:30|6:20:0");
  Launches::AddLaunchStatistics(At("08T23:59"));
  EXPECT_EQ(Launches::StatisticsDescription(), "10:30 = 2\n22:0 = 6\n25:30 = 1");
  Launches().Initialize().Forget();  // only the first of a process counts
  EXPECT_EQ(engine::Preferences::Text(Launches::SAVE_NAME), "2:8:30|6:20:0");
}
TEST(LaunchStatistics, BeginAnewWhenDamaged) {
  StartWith("2:8:30|x:20:0");
  EXPECT_EQ(engine::Preferences::Text(Launches::SAVE_NAME), "1:20:0");
}

TEST(LaunchStatistics, KnowWhenThePlayerIsLikelyToPlay) {
  StartWith("3:8:0|1:12:30|2:20:0");
  const auto from = At("08T20:00"), to = At("10T10:00");
  EXPECT_EQ(TextOf(Launches::ModeChunksForDate(from)), "08T08:00 08T20:00 ");
  EXPECT_EQ(TextOf({Launches::MedianChunk(from)}), "08T12:30 ");
  EXPECT_EQ(TextOf({Launches::PercentileChunk(from, 1)}), "08T20:00 ");
  EXPECT_EQ(TextOf(Launches::MedianChunksBetween(from, to)), "09T12:30 ");
  EXPECT_EQ(TextOf(Launches::ModeChunksBetween(from, to, true)), "08T20:00 09T08:00 09T20:00 10T08:00 ");
  EXPECT_EQ(TextOf(Launches::ModeChunksBetween(from, to, false)), "09T08:00 10T08:00 08T20:00 09T20:00 ");
  EXPECT_EQ(TextOf(Launches::ModeChunksBetween(At("08T10:00"), At("08T14:00"), false)), "08T12:30 ");
  EXPECT_THROW(Launches::PercentileChunk(from, 1.1f), std::invalid_argument);
  EXPECT_EQ(DayChunkUtil::NumberOfChunksBetween(At("08T10:00"), At("08T10:45")), 2);
  EXPECT_EQ(DayChunkUtil::NumberOfChunksBetween(At("08T10:00"), At("08T10:15")), 0);
}
}
