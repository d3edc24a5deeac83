#include "core/ai/CardFormat.hpp"

#include "base/log.hpp"

namespace cribbage {
std::string CardFormat::GetStringRank(int rank) {
  switch (rank) {
    case 1: return "A";
    case 11: return "J";
    case 12: return "Q";
    case 13: return "K";
    default: return std::to_string(rank);
  }
}
std::string CardFormat::FormatCardPairId(int firstCardRank, int secondCardRank) {
  const auto [low, high] = std::minmax(firstCardRank, secondCardRank);
  auto id = GetStringRank(low) + GetStringRank(high);
  LogDebug("Pair ID = {}", id);
  return id;
}
}
