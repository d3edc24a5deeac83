#include "analytics/events/AdEvents.hpp"

#include <set>

#include "app/SessionManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "goals/rewards/Reward.hpp"

namespace cribbage {
// Also for an ad that pacing left out, which is counted as shown since the first version.
void AdEvents::Log_Ads_DisplayAttempt(bool) { Send("Ad_BannerShown", {}); }
void AdEvents::Log_Ad_BannerShown() { Send("Ad_BannerShown", {}); }
void AdEvents::Log_AdInterstitialAttempted(AdEventStateType state) {
  Send("Ad_InterstitialAttempted", {}, "Result", state);
}
void AdEvents::Log_AdInterstitialConsumed(AdEventStateType state) {
  Send("Ad_InterstitialConsumed", {}, "Cause", state);
}
void AdEvents::AdInterstitialCompleted() { Send("ad_int_completed", {}); }
void AdEvents::Log_AdRewardedAttempted(AdEventStateType state) { Send("Ad_RewardedAttempted", {}, "Result", state); }
void AdEvents::Log_AdRewardedConsumed(AdEventStateType state) { Send("Ad_RewardedConsumed", {}, "Cause", state); }
void AdEvents::AdRewardedVideoCompleted() { Send("ad_rv_completed", {}); }
void AdEvents::LogAdRewardVideoCompletationAmount(int count) {
  if (std::set{3, 5, 7, 10}.contains(count)) Send(fmt::format("ad_rv_completed_{}", count), {});
}
void AdEvents::CVA_Completed(const std::string& adUnitId, bool rewarded) {
  Send("CVA_Completed", 1, "Result", adUnitId + (rewarded ? "_Success" : "_Fail"));
}
void AdEvents::Log_AdFilled(const Json& parameters) {
  SafeInvoke([&] { LogEvent("Ad_Filled", parameters); });
}
void AdEvents::Ad_HighValue_RPM40() { SendAndShow(EnumAnalyticType::gamePlay, "Ad_HighValue_RPM40", {}); }
void AdEvents::Ad_HighValue_RPM80() { SendAndShow(EnumAnalyticType::gamePlay, "Ad_HighValue_RPM80", {}); }
void AdEvents::Log_AdAttempted(bool displayed, std::string_view type) {
  const auto* game = SessionManager::GameCount() == 1 ? "FirstGame" : "SubsequentGame";
  Send("AdAttempted", {}, "AdSuccess", fmt::format("{}_{}_{}", game, type, displayed ? "Success" : "Fail"));
}

static std::string TextOf(const Reward& reward) {
  switch (reward.type) {
    case RewardType::Coins: return fmt::format("Coins_{}", reward.amount());
    case RewardType::XPBonus: return fmt::format("XP_{}_hours", reward.amount());
    case RewardType::GameDoubleXP:
    case RewardType::GoldenHand:
    case RewardType::LevelUpDoubleCoins:
    case RewardType::InstantComplete:
    case RewardType::Undo:
    case RewardType::MoveHint: return std::string(Name(reward.type));
    default: return "Unknown";
  }
}
void AdEvents::Log_VideoWatched(const Reward& reward, bool completed) {
  Send("VideoWatched", 1, "Reward", TextOf(reward), "Result", completed ? "watched" : "dismissed");
}

// Whether the account hears of it for the first time.
static bool IsFirst(const std::string& flag) {
  if (PlayFabManager::GetFlag(flag)) return false;
  PlayFabManager::SetFlag(flag, true);
  return true;
}
void AdEvents::CVA_GoldenHand_Offered(std::string_view result) {
  const bool first = IsFirst("am:goldenHandOffered");
  Send(first ? "CVA_GoldenHand_FirstOffer" : "CVA_GoldenHand_Offered", 1, "Result", result);
}
void AdEvents::CVA_DoubleXP_Offered(std::string_view result) { Send("CVA_DoubleXP_Offered", 1, "Result", result); }
void AdEvents::CVA_LevelUp_Offered(std::string_view result) { Send("CVA_LevelUp_Offered", 1, "Result", result); }
void AdEvents::CVA_InstantRecharge_Offered(const std::string& challengeId, std::string_view result) {
  if (IsFirst("cva:" + challengeId))
    Send("CVA_InstantRecharge_Offered", 1, "Result", result);
  else if (result == "Accepted")
    Send("CVA_InstantRecharge_Offered", 1, "Result", "AcceptedLater");
}
void AdEvents::RV_Offer_Result(std::string_view offerType, std::string_view result) {
  Send("RV_Offer_Result", {}, "OfferType", offerType, "Result", result);
}
void AdEvents::RV_Offer_VideoWatched(std::string_view offerType, std::string_view result) {
  Send("RV_Offer_VideoWatched", {}, "Reward", offerType, "Result", result);
}

void AdEvents::Log_OfferWalls_Initialized(std::string_view provider, bool success, std::string_view error) {
  SafeInvoke([&] {
    Json parameters = ParametersOf("Provider", provider, "Success", success);
    if (!error.empty()) parameters["Error"] = error;
    LogEvent("OfferWalls_Initialized", parameters);
  });
}
void AdEvents::Log_OfferWalls_Show_Attempt(std::string_view provider, bool success, std::string_view error,
                                           std::optional<bool> retryable) {
  SafeInvoke([&] {
    Json parameters = ParametersOf("Provider", provider, "Success", success);
    if (!error.empty()) parameters["Error"] = error;
    if (retryable) parameters["Retryable"] = *retryable;
    LogEvent("OfferWalls_Show_Attempt", parameters);
  });
}
}
