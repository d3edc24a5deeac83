#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(RewardType, None, Coins, XPBonus, GameDoubleXP, GoldenHand, LevelUpDoubleCoins, InstantComplete, XP, Undo,
            PointDoubler, NoAds, DiscardHint, MoveHint)
ENUMERATION(UnlockType, None, DailyGoal, GoldenHand, PointDoubler, Undo, DiscardHint, MoveHint)
}
