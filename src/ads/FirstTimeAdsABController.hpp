#pragma once

namespace cribbage {
// FIXME: no ads yet, so no round allows them.
struct FirstTimeAdsABController {
  static bool IsFirstShowRoundValid() { return false; }
  static void CheckVariable() {}
};
}
