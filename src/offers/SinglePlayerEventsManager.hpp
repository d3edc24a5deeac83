#pragma once

namespace cribbage {
// FIXME: no multipliers until events are built.
struct SinglePlayerEventsManager {
  static int ExpMultiplier() { return 1; }
};
}
