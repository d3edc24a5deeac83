#pragma once
#include <string>

namespace cribbage {
struct CardFormat {
  static std::string GetStringRank(int rank);
  static std::string FormatCardPairId(int firstCardRank, int secondCardRank);  // "5J", the lower rank first
};
}
