#pragma once
#include "base/archive.hpp"
#include "engine/time.hpp"

namespace cribbage {
// What a player did since something began: a level, a challenge, the last purchase.
struct DynamicStatisticsTracker {
  int PowerUpsUsed = 0, PowerUpsZeroBalanceCount = 0;  // the second: the last one of its kind
  double GameTimePassed = 0;                           // seconds of finished games
  engine::Utc StartTimeUTC = engine::TheClock().UtcNow();
  int64_t CoinsSpent = 0;
  engine::Utc LastPurchaseWithCoinsUTC{};

  double GameMinutes() const { return GameTimePassed / 60; }
  double RealMinutes() const {
    return std::chrono::duration<double, std::ratio<60>>(engine::TheClock().UtcNow() - StartTimeUTC).count();
  }
  void Fields(Archive& a);
};
}
