#pragma once
#include "app/records/ItemInstance.hpp"

namespace cribbage {
// FIXME: no multipliers until events are built.
struct SinglePlayerEventsManager {
  static bool ShouldIgnoreOffer(const ItemInstance&) { return false; }
  static int CoinMultiplier() { return 1; }
  static int ExpMultiplier() { return 1; }
  static int MedalMultiplier() { return 1; }
};
}
