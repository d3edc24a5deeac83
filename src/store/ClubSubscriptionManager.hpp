#pragma once
#include <cstdint>

#include "base/enums.hpp"
#include "engine/task.hpp"

namespace cribbage {
struct ExpBoostModifyData {
  int64_t xp = 0, bonus = 0;
};

ENUMERATION(EnumSubscriptionBenefit, RemoveAds, ChallengeReloadSpeedup, ExpBoost, GameModesUnlock)

// FIXME: nobody is a member of the club yet.
struct ClubSubscriptionManager {
  static engine::Task<> Initialize() { return engine::Finished(); }
  static bool CheckNoAdsBenefitsModifier() { return false; }
  static bool IsInitialized() { return false; }
  struct Information {
    bool WithSubscription = false, IsSubscribed = false;
  };
  static Information Info() { return {}; }
  static bool IsBasicSubscriptionType() { return false; }
  static bool IsSubscriptionsActivated() { return false; }
  static bool HasBenefit(EnumSubscriptionBenefit) { return false; }  // of a subscribed player
  static bool ShowsPromotion() { return false; }
  static void ActivateSubscriptions() {}
  static void ShowOffer() {}
  static void CheckBenefitModifier(ExpBoostModifyData&) {}
};
}
