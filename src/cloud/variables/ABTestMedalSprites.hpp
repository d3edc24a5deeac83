#pragma once
#include <string>

namespace cribbage {
struct ABTestMedalSprites {
  // The picture of the league's n-th medal; in a random order every picture comes once before any comes again.
  static std::string GetSpriteForMedalIndex(int medalIndex);
};
}
