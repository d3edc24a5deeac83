#pragma once
#include "base/archive.hpp"

namespace cribbage {
struct LevelDefinition {
  int level = 0, xpThreshold = 0;
  void Fields(Archive& a);
};
struct PayoutInfo {  // experience for the results of a game
  int difficulty = 0, loss = 0, win = 0, forfeit = 0, skunkBonus = 0, doubleSkunkBonus = 0, xpBonusPercent = 0;
  void Fields(Archive& a);
};
}
