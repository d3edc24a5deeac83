#pragma once
#include "app/Service.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(PerkType, CompleteTimers, Coins, FreePlay, InstantCompleteDiscount, GameTypeDiscount, XP, FreeTimerRecharge)

// FIXME: nobody has perks yet.
class PerkManager : public ReadyService {
 public:
  static int ActivePerkCount(PerkType) { return 0; }
};
}
