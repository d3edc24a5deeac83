#include "ads/AdManager.hpp"

#include "ads/AdManagerApplovin.hpp"
#include "app/AppController.hpp"
#include "app/Singletons.hpp"

namespace cribbage {
static AdManager* sharedManager = nullptr;

AdManager::AdManager(const std::string& sdkKey, const AdNetworkConfiguration& configuration)
    : _impl(std::make_unique<AdManagerApplovin>(sdkKey, configuration)) {}
engine::Task<> AdManager::Initialize() {
  sharedManager = this;
  return engine::Finished();
}
AdManagerImpl* AdManager::Impl() { return sharedManager ? sharedManager->_impl.get() : nullptr; }

// Without a network there is nothing to count, and nothing to show.
template <class R, class... P, class... A>
static R Ask(R (AdManagerImpl::*question)(P...), A&&... arguments) {
  if (auto* impl = AdManager::Impl()) return (impl->*question)(std::forward<A>(arguments)...);
  return R();
}
int AdManager::InterstitialsShownInSession() { return Ask(&AdManagerImpl::InterstitialsShownInSession); }
int AdManager::RewardedShownInSession() { return Ask(&AdManagerImpl::RewardedShownInSession); }
bool AdManager::FirstAdShown() { return Ask(&AdManagerImpl::FirstAdShown); }
bool AdManager::sessionState() { return Ask(&AdManagerImpl::sessionState); }
bool AdManager::isAdSdkInitialized() { return Ask(&AdManagerImpl::isAdSdkInitialized); }
AdSettings& AdManager::AdSettingsData() {
  static AdSettings none;
  return Impl() ? Impl()->AdSettingsData() : none;
}
void AdSettings::SetDebugMode(bool debug) {
  debugMode = debug;
  LogInfo("Updating debug mode: {}", debug ? "True" : "False");
}

void AdManager::PrepareInterstitial(bool force) { Ask(&AdManagerImpl::PrepareInterstitial, force); }
bool AdManager::HasInterstitial() { return Ask(&AdManagerImpl::HasInterstitial); }
bool AdManager::IsInterstitialDue() { return Ask(&AdManagerImpl::IsInterstitialDue); }
bool AdManager::GetInterStitialState() { return Ask(&AdManagerImpl::GetInterStitialState); }
bool AdManager::GetBanerState() { return Ask(&AdManagerImpl::GetBanerState); }
float AdManager::GetInterstitialTime() { return Ask(&AdManagerImpl::GetInterstitialTime); }
float AdManager::GetTimeToShoeAD() { return Ask(&AdManagerImpl::GetTimeToShoeAD); }
void AdManager::SetDebugAdState(bool state) { Ask(&AdManagerImpl::SetDebugAdState, state); }
void AdManager::InvokeBanner() { Ask(&AdManagerImpl::InvokeBanner); }
void AdManager::DestroyBanner() { Ask(&AdManagerImpl::DestroyBanner); }
bool AdManager::CheckBannersActivated() { return Ask(&AdManagerImpl::CheckBannersActivated); }
bool AdManager::IsBannerAllowedOnDevice() { return Ask(&AdManagerImpl::IsBannerAllowedOnDevice); }
bool AdManager::Test_LoadInterstitial() { return Ask(&AdManagerImpl::Test_LoadInterstitial); }
bool AdManager::Test_LoadRewardedVideo() { return Ask(&AdManagerImpl::Test_LoadRewardedVideo); }
void AdManager::Test_ShowBanner() { Ask(&AdManagerImpl::Test_ShowBanner); }

// What lies below an ad needs no frames.
template <class... Answer>
static std::function<void(Answer...)> AtLowFramerate(std::function<void(Answer...)> handler) {
  AppController::SetLowFramerate();
  return [handler = std::move(handler)](Answer... answer) {
    AppController::SetNormalFramerate();
    if (handler) Guarded("end of an ad", [&] { handler(answer...); });
  };
}
static engine::Routine AnswerNextFrame(std::function<void()> answer) {
  co_await engine::NextFrame();
  answer();
}
void AdManager::ShowInterstitialAd(Shown handler, InterstitialPlacements placement, bool force) {
  if (Impl()) return Impl()->ShowInterstitialAd(AtLowFramerate(std::move(handler)), placement, force);
  if (handler)
    CoroutineHelper::Instance().StartRoutine(AnswerNextFrame([handler = std::move(handler)] { handler(false); }));
}
void AdManager::Test_ShowInterstitial() {
  if (Impl()) Impl()->Test_ShowInterstitial(AtLowFramerate(Shown()));
}

bool AdManager::HasIncentivizedAd(RewardedAdLocation location) {
  return Ask(&AdManagerImpl::HasIncentivizedAd, location);
}
void AdManager::LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations) {
  Ask(&AdManagerImpl::LoadRewardedVideos, locations);
}
void AdManager::ShowIncentivizedAd(RewardedAdLocation location, Watched handler) {
  if (Impl()) return Impl()->ShowIncentivizedAd(location, AtLowFramerate(std::move(handler)));
  if (handler) handler(false, 0);
}
void AdManager::Test_ShowRewardedVideo(Watched handler) {
  if (Impl()) return Impl()->Test_ShowRewardedVideo(AtLowFramerate(std::move(handler)));
  if (handler) handler(false, 0);
}
}
