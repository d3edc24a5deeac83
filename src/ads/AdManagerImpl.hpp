#pragma once
#include <functional>
#include <vector>

#include "ads/AdUnitConfiguration.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(InterstitialPlacements, None, RoundOver = 2, PrivateRoomPreRoll = 4, All = -1)
ENUMERATION(BannerAdPosition, Top, Bottom)
ENUMERATION(RewardedAdLocation, Unknown, OFFER_XP_BONUS, OFFER_COINS, OFFER_GoldenHand, OFFER_LEVELUP_COINS,
            OFFER_RECHARGE)

struct InterstitialPlacementExtensions {
  static constexpr bool Contains(InterstitialPlacements a, InterstitialPlacements b) { return (int(a) & int(b)) != 0; }
};

// How often ads come, and what a tester has set. Times are in seconds.
struct AdSettings {
  bool debugMode = false, skipSessionCheck = false, useSwitchViewCountAdShow = false;
  InterstitialPlacements activeInterstitialPlacements = InterstitialPlacements::None;
  float timeOffline = 900;  // away for longer: a new session of ads
  float firstShowInterstitialTime = 30, recurringInterstitialTimer = 15;
  int switchViewCountForShow = 0;
  BannerAdPosition bannerPosition = BannerAdPosition::Top;
  void SetDebugMode(bool debug);
};

// What the game asks of an ad network. A request to show is answered once, whatever happens.
class AdManagerImpl {
 public:
  using Shown = std::function<void(bool displayed)>;
  using Watched = std::function<void(bool watched, int amount)>;
  virtual ~AdManagerImpl() = default;

  virtual int InterstitialsShownInSession() = 0;
  virtual int RewardedShownInSession() = 0;
  virtual bool sessionState() = 0;  // whether this launch, or return, began a new session of ads
  virtual AdSettings& AdSettingsData() = 0;
  virtual bool isAdSdkInitialized() = 0;
  virtual bool FirstAdShown() = 0;
  virtual void SetFirstAdShown() = 0;

  virtual void PrepareInterstitial(bool force) = 0;
  virtual bool HasInterstitial() = 0;
  virtual bool IsInterstitialDue() = 0;  // one is loaded, and the last was long enough ago
  virtual void ShowInterstitialAd(Shown completionHandler, InterstitialPlacements placement, bool force) = 0;
  virtual bool GetInterStitialState() = 0;
  virtual bool GetBanerState() = 0;
  virtual float GetInterstitialTime() = 0;
  virtual float GetTimeToShoeAD() = 0;
  virtual void SetDebugAdState(bool state) = 0;

  virtual void InvokeBanner() = 0;
  virtual void DestroyBanner() = 0;
  virtual bool CheckBannersActivated() = 0;
  virtual bool IsBannerAllowedOnDevice() { return true; }

  virtual void ShowIncentivizedAd(RewardedAdLocation location, Watched completionHandler) = 0;
  virtual bool HasIncentivizedAd(RewardedAdLocation location) = 0;
  virtual void LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations) = 0;

  virtual bool Test_LoadInterstitial() = 0;
  virtual void Test_ShowInterstitial(Shown handler) = 0;
  virtual bool Test_LoadRewardedVideo() = 0;
  virtual void Test_ShowRewardedVideo(Watched handler) = 0;
  virtual void Test_ShowBanner() = 0;
};
}
