#pragma once
#include <functional>
#include <string>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/enums.hpp"

namespace cribbage {
struct AdNetworkConfiguration {};
ENUMERATION(InterstitialPlacements, None, RoundOver = 2, PrivateRoomPreRoll = 4, All = -1)

ENUMERATION(RewardedAdLocation, OFFER_XP_BONUS = 1, OFFER_COINS, OFFER_GoldenHand, OFFER_LEVELUP_COINS, OFFER_RECHARGE)

// What brings videos that earn a reward.
struct RewardedVideos {
  virtual ~RewardedVideos() = default;
  virtual bool IsReady(RewardedAdLocation location) = 0;
  virtual void Load(RewardedAdLocation location) = 0;
  virtual void Show(RewardedAdLocation location, std::function<void(bool watched, int count)> handler) = 0;
};

// FIXME: no ads yet.
class AdManager : public ReadyService {
 public:
  static constexpr NotificationName RewardedVideoLoaded{"AdManager.rewardedVideoLoaded"};
  static inline RewardedVideos* videos = nullptr;
  AdManager(std::string, const AdNetworkConfiguration&) {}
  static void PrepareInterstitial(bool) {}
  static bool FirstAdShown() { return false; }
  static bool HasInterstitial() { return false; }
  static int InterstitialsShownInSession() { return 0; }
  static int RewardedShownInSession() { return 0; }
  static bool CheckBannersActivated() { return false; }
  static bool HasIncentivizedAd(RewardedAdLocation location) { return videos && videos->IsReady(location); }
  static void LoadRewardedVideo(RewardedAdLocation location) {
    if (videos) videos->Load(location);
  }
  static void ShowIncentivizedAd(RewardedAdLocation location, std::function<void(bool watched, int count)> handler) {
    videos ? videos->Show(location, std::move(handler)) : handler(false, 0);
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
