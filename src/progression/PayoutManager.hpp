/*
 * Declares lookups for what a game of some difficulty pays and what a new level pays.
 */
#pragma once
#include "app/records/Levels.hpp"

namespace cribbage {
struct LevelPayoutInfo {
  int level = 0, currency = 0;
};

// What games and levels are worth.
struct PayoutManager {
  static const std::vector<PayoutInfo>& payouts();
  static const PayoutInfo& Payout(int difficulty);
  static LevelPayoutInfo LevelPayout(int level);
};
}
