/*
 * Converts between dates and half hours of the UTC day, and searches launch counts for percentiles
 * and favourite times. The searches first find a time of day and then place it on one date or on
 * each day of a period. They rely on records sorted by time, with one record for each half hour.
 */
#include "progression/DayChunkUtil.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace cribbage {
using engine::Utc;
using std::chrono::days;
using std::chrono::floor;
using std::chrono::minutes;

ChunkData DayChunkUtil::GetChunkByDate(Utc date) {
  // Minutes since midnight UTC. 18:47 gives 1127, so hour 18 and minute 47, which is rounded down
  // to 30.
  const auto time = int(floor<minutes>(date - floor<days>(date)).count());
  return {time / 60, time % 60 / DAILY_CHUNK_PERIOD * DAILY_CHUNK_PERIOD};
}
Utc DayChunkUtil::ConvertChunkToDate(ChunkData chunk, Utc date) {
  // Takes just the day from the date, so the result can be earlier than the date itself.
  return floor<days>(date) + minutes(chunk.Hours * 60 + chunk.Minutes);
}
std::vector<Utc> DayChunkUtil::DateTimesBetween(ChunkData chunk, Utc start, Utc end) {
  std::vector<Utc> times;
  // Starts at midnight so that the first day is included. On the first and last day the time may
  // fall outside the period, hence the check; both ends belong to it.
  for (Utc day = floor<days>(start); day <= end; day += days(1))
    if (const Utc time = ConvertChunkToDate(chunk, day); time >= start && time <= end) times.push_back(time);
  return times;
}
int DayChunkUtil::NumberOfChunksBetween(Utc start, Utc end) {
  const double length = std::chrono::duration<double, std::ratio<60>>(end - start).count();
  // Rounds to the nearest count: 100 minutes are 3.33 chunks, so 3. The limit is applied before
  // the conversion, so that a very long period can't overflow the int.
  return int(std::min(std::nearbyint(length / DAILY_CHUNK_PERIOD), 48.));
}

ChunkData LaunchPercentileSearch::GetDailyLaunchPercentileChunk(const LaunchRecords& records, float percent) {
  // Written as a negation so that NaN is rejected too.
  if (!(percent >= 0 && percent <= 1))
    throw std::invalid_argument("Percent should be between 0 and 1. E.g. 0.75 is 75'th percentile");
  if (records.empty()) return {12, 0};
  int total = 0, sum = 0;
  for (auto& record : records) total += record.Launched;
  for (auto& record : records)
    if (float(sum += record.Launched) > float(total) * percent) return record;
  return records.back();
}

std::vector<ChunkData> ModeLaunchSearch::GetDailyLaunchModeChunks(const LaunchRecords& records) {
  int most = 0;
  for (auto& record : records) most = std::max(most, record.Launched);
  std::vector<ChunkData> chunks;
  for (auto& record : records)
    if (record.Launched == most) chunks.push_back(record);
  return chunks;
}
std::vector<Utc> ModeLaunchSearch::GetDailyLaunchModeTimes(const LaunchRecords& records, Utc date) {
  std::vector<Utc> times;
  for (auto chunk : GetDailyLaunchModeChunks(records)) times.push_back(DayChunkUtil::ConvertChunkToDate(chunk, date));
  return times;
}

// Only the first and the last day are looked at.
static bool IsWithin(ChunkData chunk, Utc start, Utc end) {
  const bool isAfterStart = DayChunkUtil::ConvertChunkToDate(chunk, start) >= start,
             isBeforeEnd = DayChunkUtil::ConvertChunkToDate(chunk, end) <= end;
  // Across midnight one condition is enough: from 22:00 to 7:00 the next day, 23:00 passes by the
  // start, 6:00 by the end and 12:00 by neither.
  return floor<days>(start) == floor<days>(end) ? isAfterStart && isBeforeEnd : isAfterStart || isBeforeEnd;
}
std::vector<Utc> ModeLaunchSearch::GetDailyLaunchModeTimesBetween(const LaunchRecords& records, Utc start, Utc end) {
  LaunchRecords within;
  for (auto& record : records)
    if (IsWithin(record, start, end)) within.push_back(record);
  std::vector<Utc> times;
  for (auto chunk : GetDailyLaunchModeChunks(within))
    for (Utc time : DayChunkUtil::DateTimesBetween(chunk, start, end)) times.push_back(time);
  return times;
}
}
