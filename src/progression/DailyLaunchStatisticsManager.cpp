/*
 * Counts the launches of the game by half hour of the UTC day and answers when the player usually
 * starts it. Initialize loads the counts from the preferences, adds the present launch and saves
 * them again. All queries work on the static list, which stays sorted by time of day, and leave
 * the searching to the helpers in DayChunkUtil. Before Initialize the list is empty, so queries
 * answer as if there had been no launches.
 */
#include "progression/DailyLaunchStatisticsManager.hpp"

#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/preferences.hpp"

namespace cribbage {
using engine::Utc;
static engine::Ref<DailyLaunchStatisticsManager> launchManager;
static LaunchRecords launches;

// Damaged statistics are worth nothing: they begin anew.
static LaunchRecords ParseSavedData(const std::string& text) {
  LaunchRecords records;
  std::istringstream parts(text);
  for (std::string part; std::getline(parts, part, '|');) {
    DailyLaunchStatisticsData record;
    int read = 0;
    // %n stores how many characters were read and isn't counted in the result, hence 3. "3:18:30"
    // gives three numbers and a length of 7, its full size; "3:18:30x" also gives 7 but is longer,
    // so it is rejected.
    const bool isWhole =
        std::sscanf(part.c_str(), "%d:%d:%d%n", &record.Launched, &record.Hours, &record.Minutes, &read) == 3;
    if (!isWhole || size_t(read) != part.size()) return {};
    records.push_back(record);
  }
  // Compares hours and minutes but not the count, since the comparison belongs to ChunkData. The
  // binary search in AddLaunchStatistics and the percentile search need this order.
  std::ranges::sort(records);
  return records;
}
static std::string ConvertToSaveData(const LaunchRecords& records) {
  std::vector<std::string> parts;
  // The count comes first and nothing is padded: three launches at 18:30 and one at 20:00 become
  // "3:18:30|1:20:0".
  for (auto& record : records) parts.push_back(fmt::format("{}:{}:{}", record.Launched, record.Hours, record.Minutes));
  return fmt::format("{}", fmt::join(parts, "|"));
}

engine::Task<> DailyLaunchStatisticsManager::Initialize() {
  // Keeps a repeated call from counting the same launch twice.
  if (launchManager) return engine::Finished();
  launchManager = this;
  launches = ParseSavedData(engine::Preferences::Text(SAVE_NAME));
  AddLaunchStatistics(engine::TheClock().UtcNow());
  SaveCurrentStatistics();
  return engine::Finished();
}
void DailyLaunchStatisticsManager::AddLaunchStatistics(Utc dateTime) {
  const ChunkData chunk = DayChunkUtil::GetChunkByDate(dateTime);
  // Finds the record of this half hour or the place where it belongs. With records for 18:00 and
  // 19:00, a launch at 18:40 inserts 18:30 between them with a count of 0, which then becomes 1.
  auto at = std::ranges::lower_bound(launches, chunk, {}, [](auto& record) -> const ChunkData& { return record; });
  if (at == launches.end() || *at != chunk) at = launches.insert(at, {chunk});
  ++at->Launched;
}
void DailyLaunchStatisticsManager::SaveCurrentStatistics() {
  engine::Preferences::Set(SAVE_NAME, ConvertToSaveData(launches));
}
void DailyLaunchStatisticsManager::CleanStatistics() {
  engine::Preferences::Delete(SAVE_NAME);
  launches.clear();
}
std::string DailyLaunchStatisticsManager::StatisticsDescription() {
  const Utc now = engine::TheClock().UtcNow();
  // The local time zone's present offset from UTC. At two hours ahead, three launches stored under
  // 18:30 are listed as "20:30 = 3".
  const auto offset = engine::TheClock().ToLocal(now).time_since_epoch() - now.time_since_epoch();
  const int hours = int(std::nearbyint(std::chrono::duration<double, std::ratio<3600>>(offset).count()));
  std::vector<std::string> lines;
  for (auto& record : launches)
    lines.push_back(fmt::format("{}:{} = {}", record.Hours + hours, record.Minutes, record.Launched));
  return fmt::format("{}", fmt::join(lines, "\n"));
}

using Times = DailyLaunchStatisticsManager::Times;
Times DailyLaunchStatisticsManager::ModeChunksForDate(Utc date) {
  return ModeLaunchSearch::GetDailyLaunchModeTimes(launches, date);
}
Times DailyLaunchStatisticsManager::ModeChunksBetween(Utc startDate, Utc endDate, bool useFullDayStats) {
  if (!useFullDayStats) return ModeLaunchSearch::GetDailyLaunchModeTimesBetween(launches, startDate, endDate);
  Times times;
  // Here the favourite times come from all launches, and the period merely filters them. If the
  // favourite is 20:00, a period from 8:00 to 12:00 gives nothing, while the other branch looks
  // for the favourite within the morning.
  for (auto chunk : ModeLaunchSearch::GetDailyLaunchModeChunks(launches))
    for (Utc time : DayChunkUtil::DateTimesBetween(chunk, startDate, endDate)) times.push_back(time);
  // The loop goes chunk by chunk: 8:00 and 20:00 over two days arrive as 8, 8, 20, 20.
  std::ranges::sort(times);
  return times;
}
Utc DailyLaunchStatisticsManager::PercentileChunk(Utc date, float percent) {
  return LaunchPercentileSearch::GetDailyLaunchPercentileTime(launches, date, percent);
}
Times DailyLaunchStatisticsManager::PercentileChunksBetween(Utc dateStart, Utc dateEnd, float percent) {
  // The percentile is taken over all launches; the period just decides on which days its time is
  // returned.
  const auto chunk = LaunchPercentileSearch::GetDailyLaunchPercentileChunk(launches, percent);
  return DayChunkUtil::DateTimesBetween(chunk, dateStart, dateEnd);
}
}
