#pragma once
#include <vector>

#include "engine/time.hpp"

// At what time of day the game is opened, in half hours of UTC.
namespace cribbage {
struct ChunkData {
  int Hours = 0, Minutes = 0;  // 0 or 30
  auto operator<=>(const ChunkData&) const = default;
};
struct DailyLaunchStatisticsData : ChunkData {
  int Launched = 0;
};
using LaunchRecords = std::vector<DailyLaunchStatisticsData>;  // one for each time with launches, in their order

struct DayChunkUtil {
  static constexpr int DAILY_CHUNK_PERIOD = 30;
  static ChunkData GetChunkByDate(engine::Utc date);
  static engine::Utc ConvertChunkToDate(ChunkData chunk, engine::Utc date);
  static std::vector<engine::Utc> DateTimesBetween(ChunkData chunk, engine::Utc start, engine::Utc end);
  static int NumberOfChunksBetween(engine::Utc start, engine::Utc end);  // 48 at most
};

struct LaunchPercentileSearch {
  // By when that part of all launches has happened, from 0 to 1; noon when there were none.
  static ChunkData GetDailyLaunchPercentileChunk(const LaunchRecords& records, float percent);
  static engine::Utc GetDailyLaunchPercentileTime(const LaunchRecords& records, engine::Utc date, float percent) {
    return DayChunkUtil::ConvertChunkToDate(GetDailyLaunchPercentileChunk(records, percent), date);
  }
};

// The most frequent times, all of them on a tie.
struct ModeLaunchSearch {
  static std::vector<ChunkData> GetDailyLaunchModeChunks(const LaunchRecords& records);
  static std::vector<engine::Utc> GetDailyLaunchModeTimes(const LaunchRecords& records, engine::Utc date);
  static std::vector<engine::Utc> GetDailyLaunchModeTimesBetween(const LaunchRecords& records, engine::Utc start,
                                                                 engine::Utc end);
};
}
