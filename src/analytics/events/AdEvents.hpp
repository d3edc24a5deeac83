/*
 * Declares the static calls with which features report ads, rewarded videos and offer walls to
 * analytics. The struct keeps no state and needs no instance. It derives from the pipeline because
 * the sending helpers there are protected, while the inheritance stays public, so the pipeline's
 * own public calls can be reached through it too.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
// Passed by reference here, so this declaration is enough; a source that reads a reward must
// include its header itself.
class Reward;
ENUMERATION(AdEventStateType, Expired, Shown, Other, Success, Fail, Unknown)

// Ads, and videos watched for a reward.
struct AdEvents : EventPipeline {
  static void Log_Ads_DisplayAttempt(bool success);
  static void Log_Ad_BannerShown();
  static void Log_AdInterstitialAttempted(AdEventStateType state);
  static void Log_AdInterstitialConsumed(AdEventStateType state);
  static void AdInterstitialCompleted();
  static void Log_AdRewardedAttempted(AdEventStateType state);
  static void Log_AdRewardedConsumed(AdEventStateType state);
  static void AdRewardedVideoCompleted();
  static void LogAdRewardVideoCompletationAmount(int count);
  static void CVA_Completed(const std::string& adUnitId, bool rewarded);
  static void Log_AdFilled(const Json& parameters);
  static void Ad_HighValue_RPM40();
  static void Ad_HighValue_RPM80();
  static void Log_AdAttempted(bool displayed, std::string_view type);

  // What videos were offered for, and what became of the offer.
  static void Log_VideoWatched(const Reward& reward, bool completed);
  static void CVA_GoldenHand_Offered(std::string_view result);
  static void CVA_DoubleXP_Offered(std::string_view result);
  static void CVA_LevelUp_Offered(std::string_view result);
  static void CVA_InstantRecharge_Offered(const std::string& challengeId, std::string_view result);
  static void RV_Offer_Result(std::string_view offerType, std::string_view result);
  static void RV_Offer_VideoWatched(std::string_view offerType, std::string_view result);
  static void Log_OfferWalls_Initialized(std::string_view provider, bool success, std::string_view error);
  // An optional without a value differs from false: as an event parameter the pipeline turns it
  // into a JSON null.
  static void Log_OfferWalls_Show_Attempt(std::string_view provider, bool success, std::string_view error,
                                          std::optional<bool> retryable);
};
}
