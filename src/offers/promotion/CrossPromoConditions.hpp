#pragma once
#include "app/PlayerRecord.hpp"
#include "base/date.hpp"

namespace cribbage {
// The day, in UTC, on which something happened last. What never did happened when it is first asked for.
class DayRecord {
 public:
  explicit DayRecord(const char* key) : ticks(key) {}
  void Set(Utc now);
  int DaysUntil(Utc now);

 private:
  PlayerRecord<int64_t> ticks;
};

// A reason to show the other game full screen. Each player has his own counts.
class CrossPromoCondition {
 public:
  virtual ~CrossPromoCondition() = default;
  virtual bool IsConditionFulfilled(Utc now) = 0;  // counts the day, too
  virtual void NoteShowing(Utc now) = 0;
};

// He comes back after days of absence.
class InactiveDaysConditionLogic : public CrossPromoCondition {
 public:
  int _inactiveDaysRequiringToFulfilling = -1;
  bool IsConditionFulfilled(Utc now) override;
  void NoteShowing(Utc now) override;

 private:
  DayRecord counted{"LastInactiveDaysCountTicksUpdateKey"}, shown{"FullscreenShowedByInactiveDaysTicksKey"};
  PlayerRecord<int> days{"SavedInactiveDaysCountKey"};
};

// He has played on so many days.
class ActiveDaysConditionLogic : public CrossPromoCondition {
 public:
  std::vector<int> _fsShowArray;
  bool IsConditionFulfilled(Utc now) override;
  void NoteShowing(Utc now) override;

 private:
  DayRecord counted{"LastActiveDaysCountTicksUpdateKey"}, shown{"FullscreenShowedByActiveDaysTicks"};
  PlayerRecord<int> days{"SavedActiveDaysCountKey", 1}, showings{"FullscreenShowedByActiveDaysCount"};
};

// He has lost so many games.
class LossesFreqConditionLogic : public CrossPromoCondition {
 public:
  std::vector<int> _fsShowArray;
  bool IsConditionFulfilled(Utc now) override;
  void NoteShowing(Utc now) override;

 private:
  PlayerRecord<int> showings{"FullscreenShowedByLossesFreqCount"}, lostBefore{"SavedLossesCountAfterFsShow"};
};
}
