#pragma once
#include <cstdint>
#include <set>

#include "app/records/EnumSubscriptionBenefit.hpp"
#include "app/records/PlayfabStore.hpp"
#include "engine/task.hpp"

namespace cribbage {
class StoreItemButton;

struct ExpBoostModifyData {
  int64_t xp = 0, bonus = 0;
};

struct ChallengeReloadSpeedModifyData {
  int64_t seconds = 0;
  bool BenefitActivated = false;
};

struct ClubInformation {
  bool WithSubscription = false, IsSubscribed = false;
};

// FIXME: nobody is a member of the club yet, and it makes no offers.
struct ClubSubscriptionManager {
  static inline ClubInformation info;
  static inline std::set<EnumSubscriptionBenefit> benefits;  // of its members
  static inline bool isPromoted = false;
  static inline bool haslistIdSubscriptions = false;  // the platform's store was asked for its products

  static engine::Task<> Initialize() { return engine::Finished(); }
  static bool CheckNoAdsBenefitsModifier() { return false; }
  static bool IsInitialized() { return false; }
  static ClubInformation Info() { return info; }
  static bool IsBasicSubscriptionType() { return false; }
  static bool IsSubscriptionsActivated() { return false; }
  static bool CheckOnBenefitInSubscription(EnumSubscriptionBenefit benefit) { return benefits.contains(benefit); }
  static bool HasBenefit(EnumSubscriptionBenefit benefit) {  // the player, as a member
    return info.WithSubscription && info.IsSubscribed && CheckOnBenefitInSubscription(benefit);
  }
  static bool SubscriptionTestActive() { return false; }
  static bool SubscriptionPromoActive() { return isPromoted; }
  static bool PromoDurationActive() { return isPromoted; }
  static bool CheckOnBannerShowing() { return true; }
  static void ActivateSubscriptions() {}
  static void ActivateAfterFirstAd();
  static StoreItemButton* TryGetOfferButton();  // a card for the lobby
  static void ShowOffer() {}
  static bool CheckCatalogItemOnSubscription(const CatalogItem&) { return true; }  // whether a store may show it
  static bool NeedHideSubscriptionStoreItem(const StoreItem&) { return false; }
  static void CheckBenefitModifier(ExpBoostModifyData&) {}
  static void CheckBenefitModifier(ChallengeReloadSpeedModifyData&) {}
};
}
