#pragma once

namespace cribbage {
// FIXME: no multipliers until events are built.
struct SinglePlayerEventsManager {
  static int CoinMultiplier() { return 1; }
  static int ExpMultiplier() { return 1; }
  static int MedalMultiplier() { return 1; }
};
}
