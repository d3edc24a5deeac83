#pragma once
#include <string>

#include "engine/time.hpp"

namespace cribbage {
using engine::Local;
using engine::Utc;

// Dates of the goals. Times of day are texts like "09:30:00"; an unreadable one throws.
struct DateUtils {
  static float SecondsToDate(Local date);  // whole seconds from now, 0 for a date that has passed
  static bool IsDateInPast(Local date) { return SecondsToDate(date) == 0; }
  static Local TodayAtTime(const std::string& time);
  static Local TomorrowAtTime(const std::string& time);
  static Local NextWeekDayAtTime(const std::string& time, int day);  // 0 is Sunday; may be today
  static Local DayAfterDate(Local date) { return date + std::chrono::days(1); }
  static double TimeIntervalFromString(const std::string& time);
  static std::string TimeIntervalToHourString(double seconds);  // "25:01:09"
  static Local DateOfTimeIntervalBeforeDate(double seconds, Local date);
  static std::string DateTimeToString(Local date);  // "Tuesday, December 22, 2026 7:30:07 PM"
  static Local StringToDateTime(const std::string& text);
};

struct DateTimeHelper {
  static int64_t ToUnixTimestamp(Utc date);
  static int64_t UnixTimestamp();
  static Local ParseUnixTimestamp(int64_t seconds);
};
}
