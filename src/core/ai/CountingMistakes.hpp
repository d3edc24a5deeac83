#pragma once
#include "base/random.hpp"

namespace cribbage {
// The points that a computer player of a level (0 and less is weaker than 1) forgets of one combination.
// `current` were forgotten before: at most one combination is forgotten in a count.
inline int CountingMistake(int level, int points, int current) {
  static constexpr int chances[] = {40, 20, 15, 10, 5, 3};
  const int drawn = Rng().Range(0, 100);
  if (current > 0) return 0;
  if (level >= 6) return drawn < 1 && points <= 1 ? points : 0;
  return drawn < chances[level < 0 ? 0 : level] ? points : 0;
}
}
