#pragma once
#include <string>

#include "app/Service.hpp"
#include "progression/DayChunkUtil.hpp"

namespace cribbage {
// Learns at what time of day the player likes to play, so that reminders come when they are welcome.
class DailyLaunchStatisticsManager : public IInitializableService {
 public:
  static constexpr auto SAVE_NAME = "dailyLanchStatistics";
  using Times = std::vector<engine::Utc>;
  engine::Task<> Initialize() override;

  // The most frequent times: of all launches, or only of those at the times of day that the period has.
  static Times ModeChunksBetween(engine::Utc startDate, engine::Utc endDate, bool useFullDayStats);
  static Times ModeChunksForDate(engine::Utc date);
  static engine::Utc PercentileChunk(engine::Utc date, float percent);
  static Times PercentileChunksBetween(engine::Utc dateStart, engine::Utc dateEnd, float percent);
  static engine::Utc MedianChunk(engine::Utc date) { return PercentileChunk(date, .5f); }
  static Times MedianChunksBetween(engine::Utc dateStart, engine::Utc dateEnd) {
    return PercentileChunksBetween(dateStart, dateEnd, .5f);
  }

  static void AddLaunchStatistics(engine::Utc dateTime);  // the rest serves the debug console
  static void SaveCurrentStatistics();
  static void CleanStatistics();
  static std::string StatisticsDescription();
};
}
