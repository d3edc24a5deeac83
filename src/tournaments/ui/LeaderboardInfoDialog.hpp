#pragma once

namespace cribbage {
// FIXME: no screens yet.
struct LeaderboardInfoDialog {
  static bool IsShown() { return false; }
};
}
