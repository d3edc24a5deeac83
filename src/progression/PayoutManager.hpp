#pragma once

namespace cribbage {
// Experience for the results of a game, by its difficulty.
struct PayoutInfo {
  int difficulty = 0, loss = 0, win = 0, forfeit = 0, skunkBonus = 0, doubleSkunkBonus = 0, xpBonusPercent = 0;
};
struct LevelPayoutInfo {
  int level = 0, currency = 0;
};

// FIXME: the title data brings these numbers when the back end is built.
struct PayoutManager {
  static PayoutInfo Payout(int difficulty) {
    const int step = difficulty > 0 ? difficulty : 1;
    return {difficulty, 10 * step, 25 * step, 0, 10 * step, 20 * step, 25 * (step - 1)};
  }
  static LevelPayoutInfo LevelPayout(int level) { return {level, 10}; }
};
}
