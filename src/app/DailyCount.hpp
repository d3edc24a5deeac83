#pragma once
#include "app/PlayerRecord.hpp"
#include "engine/time.hpp"

namespace cribbage {
// How often something has happened to a player today, by the calendar of his phone:
//   static DailyCount videos{"undo:videos"};
//   if (videos.Today() < limit) ..
class DailyCount {
 public:
  explicit DailyCount(const char* key) : record(key) {}
  int Today() const { return record->day == Date() ? record->count : 0; }
  void Add(int more = 1) {
    record.Change([&, before = Today()](Day& mine) { mine = {Date(), before + more}; });
  }

 private:
  struct Day {
    int64_t day = 0;
    int count = 0;
    void Fields(Archive& a) { a("day", day), a("count", count); }
  };
  static int64_t Date() {
    return std::chrono::floor<std::chrono::days>(engine::TheClock().LocalNow()).time_since_epoch().count();
  }
  PlayerRecord<Day> record;
};
}
