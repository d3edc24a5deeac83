#include "app/records/DynamicStatisticsTracker.hpp"

namespace cribbage {
static void Time(Archive& a, const char* name, engine::Utc& time) {
  auto text = engine::ToIso(time);
  a(name, text);
  engine::FromIso(text, time);
}
void DynamicStatisticsTracker::Fields(Archive& a) {
  a("PowerUpsUsed", PowerUpsUsed), a("PowerUpsZeroBalanceCount", PowerUpsZeroBalanceCount);
  a("GameTimePassed", GameTimePassed), a("CoinsSpent", CoinsSpent);
  Time(a, "StartTimeUTC", StartTimeUTC), Time(a, "LastPurchaseWithCoinsUTC", LastPurchaseWithCoinsUTC);
}
}
