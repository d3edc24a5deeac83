#pragma once
#include <functional>
#include <string>

#include "app/Service.hpp"
#include "base/enums.hpp"

namespace cribbage {
struct AdNetworkConfiguration {};
ENUMERATION(InterstitialPlacements, None, RoundOver = 2, PrivateRoomPreRoll = 4, All = -1)

ENUMERATION(RewardedAdLocation, OFFER_XP_BONUS = 1, OFFER_COINS, OFFER_LEVELUP_COINS = 4)

// FIXME: no ads yet.
class AdManager : public ReadyService {
 public:
  AdManager(std::string, const AdNetworkConfiguration&) {}
  static void PrepareInterstitial(bool) {}
  static bool HasIncentivizedAd(RewardedAdLocation) { return false; }
  static void LoadRewardedVideo(RewardedAdLocation) {}
  static void ShowIncentivizedAd(RewardedAdLocation, const std::function<void(bool watched, int count)>& handler) {
    handler(false, 0);
  }
  static void ShowInterstitialAd(const std::function<void(bool displayed)>& handler, InterstitialPlacements, bool) {
    handler(false);
  }
};
struct BannerInvoker {
  static void HideBanner() {}
  static void TryShowBanner() {}
};
}
