#pragma once
#include <vector>

#include "base/archive.hpp"

namespace cribbage {
// What a finished game earned; the game-over screen tells it.
class GameOverStatistics : public Saved {
 public:
  void Fields(Archive& a) override;
  int64_t totalXp() const { return xp + xpBonus + skunkBonus + lumoraBonus; }

  bool didLevelUp = false;
  int64_t previousLevel = 0, previousXP = 0;
  int64_t xp = 0, skunkBonus = 0, xpBonus = 0;
  int64_t currency = 0;
  int64_t lumoraBonus = 0;
  std::vector<int> unlockedItemTypes;  // unlock types of the level reached
};

// How often the local player scored one kind of combination.
struct ScoreActionStat {
  void Fields(Archive& a) { a("playCount", playCount), a("handCount", handCount), a("cribCount", cribCount); }
  int playCount = 0, handCount = 0, cribCount = 0;
};
}
