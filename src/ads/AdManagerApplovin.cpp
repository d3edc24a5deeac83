#include "ads/AdManagerApplovin.hpp"

#include "ads/AdManager.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/SessionManager.hpp"
#include "app/Singletons.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "engine/preferences.hpp"
#include "progression/LevelManager.hpp"
#include "services/ads/publisher_ads.hpp"
#include "services/crash_reporter.hpp"

// Start, loads and pacing.
namespace cribbage {
using services::AdFormat;
using services::TheAdNetwork;
static void LeaveBreadcrumb(const char* name) { services::TheCrashReporter().LeaveBreadcrumb(name); }
static bool HasAds() {
  return SystemInfoManager::IsRuntimePlatform({RuntimePlatform::Android, RuntimePlatform::IPhonePlayer});
}
template <class... A>
static void Note(fmt::format_string<const A&...> text, const A&... args) {
  LogInfo("[AdManagerApplovin] {}", fmt::format(text, args...));
}

AdManagerApplovin::AdManagerApplovin(std::string key, const AdNetworkConfiguration& configuration)
    : sdkKey(std::move(key)), adUnits(configuration) {
  NotificationManager::AddObserver(this, LevelManager::LevelUpdatedNotificaton,
                                   [this] { pacing.UpdateParametresByLevel(); });
  NotificationManager::AddObserver(this, Notifications::NoADSPurchased, [this] { DestroyBanner(); });
  NotificationManager::AddObserver(this, Notifications::ApplicationPauseState, [this](const Notification& note) {
    if (const bool* paused = note.Data<bool>()) ApplicationPaused(*paused);
  });
  InitializeAdManager();
  // Older versions kept it on the device.
  if (engine::Preferences::Int(PlayFabFlags::FirstAdShown) == 1)
    PlayFabManager::SetFlag(PlayFabFlags::FirstAdShown, true);
}

void AdManagerApplovin::InitializeAdManager() {
  LeaveBreadcrumb("InitializeAdManagerStart");
  auto& network = TheAdNetwork();
  network.SetVerboseLogging(AppController::IsDebug());
  // Reports may come as soon as something is loaded, and a load doesn't wait for the start.
  reported = network.reported.Subscribe([this](const services::AdReport& report) { OnReport(report); });
  network.revenuePaid = [](const services::AdInfo& ad) { engine::PostToMain([ad] { OnAdRevenuePaidEvent(ad); }); };
  initialized = network.initialized.Subscribe([this](auto) { OnSdkInitialized(); });
  network.Start(sdkKey, UserProperties::InstallationId());
}
void AdManagerApplovin::OnSdkInitialized() {
  if (mediationInitializationComplete) return;
  LeaveBreadcrumb("AdManagerOnSdkInitialized");
  CreateBanner();
  Note("OnSdkInitialized");
  if (!AppController::AdsDisable()) pacing.InitializeAdSettings();
  CoroutineHelper::Instance().StartRoutine(FinishInitialization());
}

engine::Routine AdManagerApplovin::FinishInitialization() {
  constexpr double kRest = 5;  // the game's own start comes first
  Note("FinishInitialization");
  mediationInitializationComplete = true;
  co_await InitializeAmazon();
  co_await engine::Seconds(kRest);
  if (!AppController::AdsDisable()) {
    co_await engine::NextFrame();
    RequestInterstitialAd();
  }
  co_await engine::NextFrame();
  LeaveBreadcrumb("AdManagerPrepareRewardedVideos");
  CoroutineHelper::Instance().StartRoutine(
      LoadAfter(AdFormat::REWARDED, RewardedUnit(), GetBackoffDelay(RewardedUnit())));
  co_await engine::NextFrame();
  Note("APPLOVIN INITIALIZED!");
  _isAdSdkInitialized = true;
  LeaveBreadcrumb("AdManagerApplovinInitialized");
  AdManager::OnInitialized();
  InitializeGdprConsent();
}

// Its answer goes into the network's next load, whatever it says.
void AdManagerApplovin::AskAmazon(AdFormat format, const std::string& unit, std::function<void()> done) {
  const bool isVideo = format == AdFormat::REWARDED;
  const auto& places = isVideo ? adUnits.ads.rewardedVideoAds : adUnits.ads.interstitialAds;
  if (places.empty() || unit.empty()) return done();
  const char* kind = isVideo ? "rewarded" : "interstitial";
  Note("[Amazon] Loading {}...", kind);
  services::PublisherAds::Request request{.slot = places.front().amazonAdUnitId};
  if (isVideo) request.width = 320, request.height = 480;
  services::ThePublisherAds().Load(
      request, [self = engine::Ref(*this), format, unit, kind, done](const services::PublisherAds::Answer& answer) {
        if (!self) return;
        if (answer.isFilled)
          Note("[Amazon] {} load success: {}", kind, answer.response);
        else
          Note("[Amazon] {} load fail with {}: {}", kind, answer.code, answer.message);
        TheAdNetwork().SetLocalExtraParameter(format, unit, answer.isFilled ? "amazon_ad_response" : "amazon_ad_error",
                                              answer.response);
        self->Load(format, unit);
        done();
      });
}
engine::Routine AdManagerApplovin::InitializeAmazon() {
  constexpr double kPatience = 10;
  const auto& application = adUnits.ads.amazonAppId;
  Note("[Amazon] InitializeAmazon: {}", application);
  if (application.empty()) co_return;
  LeaveBreadcrumb("AmazonInitStart");
  Guarded("Amazon's ads", [&] {
    services::ThePublisherAds().Start(application, "MAX");
    if (AppController::IsDebug()) services::ThePublisherAds().EnableTesting();
  });
  const auto isAnswered = std::make_shared<bool>(AppController::AdsDisable());
  const auto answered = [isAnswered] { *isAnswered = true; };
  if (!*isAnswered) {
    LeaveBreadcrumb("AmazonPreloadStart");
    AskAmazon(AdFormat::INTER, InterstitialUnit(), answered);
  }
  AskAmazon(AdFormat::REWARDED, RewardedUnit(), answered);
  const double latest = engine::TheClock().Real() + kPatience;
  co_await engine::Until([=] { return *isAnswered || engine::TheClock().Real() >= latest; });
  LeaveBreadcrumb("AmazonInitEnd");
}

void AdManagerApplovin::InitializeGdprConsent() {
  const auto tell = [this] {
    TheAdNetwork().SetHasUserConsent(true);
    whenConsentGiven.Drop();
  };
  if (ConsentServiceManager::HasGdprConsent()) return tell();
  whenConsentGiven = ConsentServiceManager::GdprConsentGiven.Subscribe(tell);
}

void AdManagerApplovin::ApplicationPaused(bool paused) {
  if (AppController::AdsDisable()) return;
  if (!paused && hasPaused) {
    Note("OnApplicationPause: reloading ad");
    pacing.CheckNewSession();
    if (!HasInterstitial()) PrepareInterstitial(false);
  } else if (paused) {
    pacing.SaveExitAdData();
  }
  hasPaused = paused;
}

int AdManagerApplovin::GetAdLoadFailureCount(const std::string& unit) const {
  const auto found = adLoadFailureCount.find(unit);
  return found == adLoadFailureCount.end() ? 0 : found->second;
}
double AdManagerApplovin::GetBackoffDelay(const std::string& unit) const {
  constexpr int kLongest = 30, kDoublings = 5;
  const int failures = GetAdLoadFailureCount(unit);
  return failures == 0 ? 0 : std::min(1 << std::min(failures, kDoublings), kLongest);
}
void AdManagerApplovin::Load(AdFormat format, const std::string& unit) {
  adLoadTime[unit] = engine::TheClock().UtcNow();
  TheAdNetwork().Load(format, unit);
}
engine::Routine AdManagerApplovin::LoadAfter(AdFormat format, std::string unit, double delay) {
  if (delay > 0) co_await engine::Seconds(delay);
  if (!HasAds())
    Note("LoadRewardedVideoCoroutine: RVAs disabled on current platform: {}", SystemInfoManager::Platform());
  else if (!unit.empty())
    Load(format, unit);
}

void AdManagerApplovin::PrepareInterstitial(bool force) {
  if (!HasAds())
    return Note("PrepareInterstitial: Interstitals disabled on current platform: {}", SystemInfoManager::Platform());
  if (!mediationInitializationComplete) {
    Note("PrepareInterstitial: Delaying for initialization");
    whenReady = AdManager::onInitialized.Subscribe([this, force] { PrepareInterstitial(force); });
    return;
  }
  const bool isOff = AppController::AdsDisable();
  if (isOff && !force) return Note("PrepareInterstitial: Interstitials disabled by PlayerStateManager");
  if (!isOff && !force && !pacing.settings.skipSessionCheck && !AppController::IsValidSessionForAds())
    return Note("PrepareInterstitial: Skipping interstitial in session: {}", SessionManager::SessionCount());
  Note("PrepareInterstitial");
  RequestInterstitialAd();
}
void AdManagerApplovin::RequestInterstitialAd() {
  if (InterstitialUnit().empty() || interstitialRequest.Running()) return;
  LeaveBreadcrumb("AdManagerRequestInterstitialAd");
  interstitialRequest = CoroutineHelper::Instance().StartRoutine(LoadInterstitial());
}
engine::Routine AdManagerApplovin::LoadInterstitial() {
  const auto unit = InterstitialUnit();
  if (const double delay = GetBackoffDelay(unit); delay > 0) co_await engine::Seconds(delay);
  if (HasInterstitial()) {
    Note("_requestInterstitialAd: interstitial already loaded");
    co_return;
  }
  Note("_requestInterstitialAd: {}", unit);
  Load(AdFormat::INTER, unit);
}
void AdManagerApplovin::LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations) {
  if (!HasAds())
    return Note("LoadRewardedVideos: RVAs disabled on current platform: {}", SystemInfoManager::Platform());
  for (const auto location : locations)
    if (const auto unit = RewardedUnit(); !unit.empty())
      Load(AdFormat::REWARDED, unit);
    else
      LogError("Could not find rewarded video identifier for location: {}", Name(location));
}
void AdManagerApplovin::MathTimeAdFill(const std::string& unit) {
  const auto asked = adLoadTime.find(unit);
  if (asked == adLoadTime.end()) return LogError("MathTimeAdFill: adLoadTime missing key '{}'", unit);
  const std::chrono::duration<double> taken = engine::TheClock().UtcNow() - asked->second;
  AnalyticsManager::Log_AdFilled(
      {{"Time to Fill_" + adUnits.GetIdentifiersKey(unit), fmt::format("{:.0f}", taken.count())}});
}

bool AdManagerApplovin::FirstAdShown() { return PlayFabManager::GetFlag(PlayFabFlags::FirstAdShown); }
void AdManagerApplovin::SetFirstAdShown() {
  PlayFabManager::SetFlag(PlayFabFlags::FirstAdShown, true);
  PlayFabManager::SyncFlagQueueForced();
}

bool AdManagerApplovin::Test_LoadInterstitial() {
  const auto unit = InterstitialUnit();
  if (!mediationInitializationComplete) Note("Test_LoadInterstitial: mediation initialization is not complete");
  if (!mediationInitializationComplete || unit.empty()) return false;
  const bool isLoaded = GetInterStitialState();
  Note("Test_LoadInterstitial: {} {}", isLoaded ? "already loaded" : "loading", unit);
  if (!isLoaded) Load(AdFormat::INTER, unit);
  return isLoaded;
}
bool AdManagerApplovin::Test_LoadRewardedVideo() {
  const auto unit = RewardedUnit();
  Note("Test_LoadRewardedVideo: checking {}", unit);
  if (unit.empty()) return false;
  const bool isReady = TheAdNetwork().IsReady(AdFormat::REWARDED, unit);
  if (!isReady) Load(AdFormat::REWARDED, unit);
  return isReady;
}
void AdManagerApplovin::Test_ShowBanner() {
  if (!BannerUnit().empty()) TheAdNetwork().ShowBanner(BannerUnit());
}
}
