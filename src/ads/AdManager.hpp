#pragma once
#include <memory>

#include "ads/AdManagerImpl.hpp"
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/event.hpp"
#include "base/log.hpp"

namespace cribbage {
// The one door to advertising. Before the network has started the answer is no.
class AdManager : public IInitializableService {
 public:
  using Shown = AdManagerImpl::Shown;
  using Watched = AdManagerImpl::Watched;
  static constexpr NotificationName InterstitialAdCompleted{"AdManager.interstitialAdCompleted"},
      RewardedVideoDisplayed{"AdManager.rewardedVideoDisplayed"},
      RewardedVideoCompleted{"AdManager.rewardedVideoCompleted"},
      RewardedVideoDismissed{"AdManager.rewardedVideoDismissed"}, RewardedVideoLoaded{"AdManager.rewardedVideoLoaded"},
      BannerShownNotification{"AdManager.bannerShown"};

  AdManager(const std::string& sdkKey, const AdNetworkConfiguration& configuration);
  engine::Task<> Initialize() override;
  static AdManagerImpl* Impl();
  static inline Event<> onInitialized;
  static void OnInitialized() { onInitialized.Raise(); }

  static int InterstitialsShownInSession();
  static int RewardedShownInSession();
  static bool FirstAdShown();  // the player has once seen an interstitial to its end
  static bool sessionState();
  static bool isAdSdkInitialized();
  static AdSettings& AdSettingsData();

  static void PrepareInterstitial(bool force);
  static bool HasInterstitial();
  static bool IsInterstitialDue();
  static void ShowInterstitialAd(Shown completionHandler, InterstitialPlacements placement, bool force);
  static bool GetInterStitialState();
  static bool GetBanerState();
  static float GetInterstitialTime();  // seconds between the last one and the next
  static float GetTimeToShoeAD();      // seconds since the last one
  static void SetDebugAdState(bool state);

  static void InvokeBanner();
  static void DestroyBanner();
  static bool CheckBannersActivated();
  static bool IsBannerAllowedOnDevice();

  static bool HasIncentivizedAd(RewardedAdLocation location);
  static void LoadRewardedVideo(RewardedAdLocation location) { LoadRewardedVideos({location}); }
  static void LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations);
  static void ShowIncentivizedAd(RewardedAdLocation location, Watched completionHandler);  // see WatchVideo

  // For testers: without pacing. The loads tell whether one is there already.
  static bool Test_LoadInterstitial();
  static void Test_ShowInterstitial();
  static bool Test_LoadRewardedVideo();
  static void Test_ShowRewardedVideo(Watched handler);
  static void Test_ShowBanner();

  template <class... A>
  static void Log(fmt::format_string<const A&...> text, const A&... args) {
    if (!Impl() || AdSettingsData().debugMode) LogInfo("[AdManager] {}", fmt::format(text, args...));
  }

 private:
  std::unique_ptr<AdManagerImpl> _impl;
};
}
