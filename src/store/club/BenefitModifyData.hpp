#pragma once
#include <cstdint>

#include "app/records/EnumSubscriptionBenefit.hpp"

// What a feature asks the club, and finds answered in the same object:
//   ExpBoostModifyData boost(xp);
//   ClubSubscriptionManager::CheckBenefitModifier(boost);
namespace cribbage {
struct BenefitModifyData {
  virtual ~BenefitModifyData() = default;
  virtual EnumSubscriptionBenefit BenefitID() const = 0;
  bool benefitInSubscription = false, subscribed = false;
  bool BenefitActivated() const { return subscribed && benefitInSubscription; }
};
template <EnumSubscriptionBenefit benefit>
struct BenefitRequest : BenefitModifyData {
  EnumSubscriptionBenefit BenefitID() const final { return benefit; }
};

struct RemoveAdsModifyData : BenefitRequest<EnumSubscriptionBenefit::RemoveAds> {};
struct ChallengeReloadSpeedModifyData : BenefitRequest<EnumSubscriptionBenefit::ChallengeReloadSpeedup> {
  explicit ChallengeReloadSpeedModifyData(int64_t reloadDuration = 0) : reloadDuration(reloadDuration) {}
  int64_t reloadDuration;  // seconds
};
struct ExpBoostModifyData : BenefitRequest<EnumSubscriptionBenefit::ExpBoost> {
  explicit ExpBoostModifyData(int64_t currentXP = 0) : xp(currentXP) {}
  int64_t xp, bonus = 0;
};
struct GameModeModifyData : BenefitRequest<EnumSubscriptionBenefit::GameModesUnlock> {};
}
