#include "offers/promotion/CrossPromoConditions.hpp"

#include "app/utils/LocalTicks.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
using std::chrono::days;
static void AddTo(PlayerRecord<int>& count, int more) { count.Set(*count + more); }
static int NeededFor(const std::vector<int>& counts, int showings) {
  return counts[std::min(size_t(showings), counts.size() - 1)];
}

void DayRecord::Set(Utc now) { ticks.Set(LocalTicks::Of(engine::Local(now.time_since_epoch()))); }
int DayRecord::DaysUntil(Utc now) {
  if (*ticks == 0) Set(now);
  const Utc then(LocalTicks::TimeOf(*ticks).time_since_epoch());
  return int((std::chrono::floor<days>(now) - std::chrono::floor<days>(then)).count());
}

bool InactiveDaysConditionLogic::IsConditionFulfilled(Utc now) {
  if (_inactiveDaysRequiringToFulfilling < 0) return false;
  const bool isAnotherDay = shown.DaysUntil(now) != 0;
  AddTo(days, std::max(0, counted.DaysUntil(now) - 1));
  counted.Set(now);
  return isAnotherDay && *days >= _inactiveDaysRequiringToFulfilling;
}
void InactiveDaysConditionLogic::NoteShowing(Utc now) {
  shown.Set(now);
  days.Set(0);
}

bool ActiveDaysConditionLogic::IsConditionFulfilled(Utc now) {
  if (_fsShowArray.empty()) return false;
  const bool isAnotherDay = shown.DaysUntil(now) != 0;
  if (counted.DaysUntil(now) != 0) AddTo(days, 1);
  counted.Set(now);
  return isAnotherDay && *days >= NeededFor(_fsShowArray, *showings);
}
void ActiveDaysConditionLogic::NoteShowing(Utc now) {
  AddTo(showings, 1);
  shown.Set(now);
  days.Set(0);
}

bool LossesFreqConditionLogic::IsConditionFulfilled(Utc) {
  return !_fsShowArray.empty() &&
         StatisticsManager::TotalGamesLost() >= *lostBefore + NeededFor(_fsShowArray, *showings);
}
void LossesFreqConditionLogic::NoteShowing(Utc) {
  AddTo(showings, 1);
  lostBefore.Set(StatisticsManager::TotalGamesLost());
}
}
