#pragma once

namespace cribbage {
// New players see no ads until a certain round of a certain game.
struct FirstTimeAdsABController {
  static void CheckVariable();
  static bool IsFirstShowRoundValid();
};
}
