#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(EnumSubscriptionBenefit, RemoveAds, ChallengeReloadSpeedup, ExpBoost, GameModesUnlock)
}
