#include "ads/AdManager.hpp"
#include "ads/OfferWallsManager.hpp"
#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/StorageManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "debug/DebugNoAdsResetter.hpp"
#include "debug/TabPanel.hpp"
#include "engine/preferences.hpp"
#include "progression/StatisticsManager.hpp"
#include "services/ads/ad_network.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
// When the next ad may come, ads on demand, and what the player has brought in.
class DebugConsoleAdsTab : public TabPanel {
 public:
  void ShowMaxMediationDebugger() { services::TheAdNetwork().ShowMediationDebugger(); }
  void ShowTestBanner() { AdManager::InvokeBanner(); }
  void ShowTestInterstitial();
  void ShowTestRewardedAd();
  void SetFlag() { PlayFabManager::SetFlag(flags->options.at(size_t(flags->chosen)), true); }
  void ClearFlag() { PlayFabManager::SetFlag(flags->options.at(size_t(flags->chosen)), false); }
  void ResetNoAdsPurchase() { DebugNoAdsResetter::AskAndResetApplication(); }
  void RefreshData();
  void PostRemoveAdsSaleEvent();
  void StartADTracking();
  void EnableAdAfterPurchaise();

  Ref<Toggle> bannerToggle;
  Ref<DropDown> flags;
  Ref<Object> season;
  Ref<DebugInputField> _statRevenueRewarded, _statRevenueInterstitial, _statRevenueBanner, _statCountRewarded,
      _statCountInterstitial;
  Ref<Object> newSession, banerState, isValidSession, activePlacementsText, firstADShowTimer, reccuringAdShowTimer,
      offlineTimer, timeToShowAD, interstiitialStateText, interstitialTime;
  Ref<Button> startADTracking;
  FIELDS(TabPanel, bannerToggle, flags, season, _statRevenueRewarded, _statRevenueInterstitial, _statRevenueBanner,
         _statCountRewarded, _statCountInterstitial, newSession, banerState, isValidSession, activePlacementsText,
         firstADShowTimer, reccuringAdShowTimer, offlineTimer, timeToShowAD, interstiitialStateText, interstitialTime,
         startADTracking, &DebugConsoleAdsTab::ShowMaxMediationDebugger, &DebugConsoleAdsTab::ShowTestBanner,
         &DebugConsoleAdsTab::ShowTestInterstitial, &DebugConsoleAdsTab::ShowTestRewardedAd,
         &DebugConsoleAdsTab::SetFlag, &DebugConsoleAdsTab::ClearFlag, &DebugConsoleAdsTab::ResetNoAdsPurchase,
         &DebugConsoleAdsTab::RefreshData, &DebugConsoleAdsTab::PostRemoveAdsSaleEvent,
         &DebugConsoleAdsTab::StartADTracking, &DebugConsoleAdsTab::EnableAdAfterPurchaise)

 protected:
  void FirstFrame() override;

 private:
  static void OverrideSeason(const std::string& seasonString);
  engine::Routine UpdateLabels();
  engine::RoutineHandle updateDataCorotine;
};
REGISTER(DebugConsoleAdsTab)

namespace {
template <class T>
void EditStatistic(DebugInputField& field, T (*get)(), void (*increment)(T)) {
  field.Setup([get] { return fmt::format("{:.10g}", double(get())); },
              [get, increment](const std::string& text) {
                T typed{};
                const auto end = text.data() + text.size();
                const auto [rest, error] = std::from_chars(text.data(), end, typed);
                if (error != std::errc() || rest != end) throw std::invalid_argument("'" + text + "' is no number");
                increment(typed - get());
              });
}
void Say(Object& fact, const char* name, const std::string& value) {
  fact.Find("Name")->Get<Label>()->text = name;
  fact.Find("Value")->Get<Label>()->text = value;
}
std::string YesOrNo(bool value) { return value ? "True" : "False"; }
std::string PlacementNames(InterstitialPlacements placements) {
  using Placements = InterstitialPlacements;
  if (placements == Placements::None || placements == Placements::All) return std::string(Name(placements));
  std::string names;
  for (const auto place : {Placements::RoundOver, Placements::PrivateRoomPreRoll})
    if (InterstitialPlacementExtensions::Contains(placements, place))
      names.append(names.empty() ? "" : ", ").append(Name(place));
  return names;
}
}

void DebugConsoleAdsTab::FirstFrame() {
  bannerToggle->Set(LocalUserSettings::forceDisplayBanners.Get());
  bannerToggle->changed = [](bool on) { LocalUserSettings::forceDisplayBanners.Set(on); };
  using S = StatisticsManager;
  EditStatistic(*_statRevenueRewarded, S::AdRevenueRewarded, S::IncrementRvAdRevenue);
  EditStatistic(*_statRevenueInterstitial, S::AdRevenueInterstitial, S::IncrementInterstitialAdRevenue);
  EditStatistic(*_statRevenueBanner, S::AdRevenueBanner, S::IncrementBannerAdRevenue);
  EditStatistic(*_statCountRewarded, S::RvWatched, S::IncrementRvWatched);
  EditStatistic(*_statCountInterstitial, S::InterstitialsWatched, S::IncrementInterstitialsWatched);
  for (auto* key : season->GetAllInChildren<Button>())
    key->clicked = [name = key->Owner().name] {
      Guarded(name.c_str(), [&] { OverrideSeason(name == "Real" ? "" : name); });
    };
  RefreshData();
}

void DebugConsoleAdsTab::ShowTestInterstitial() {
  LogInfo("ShowTestInterstitial");
  if (!AdManager::Test_LoadInterstitial()) return LogInfo("None is there yet: press again");
  AdManager::Test_ShowInterstitial();
}
void DebugConsoleAdsTab::ShowTestRewardedAd() {
  LogInfo("ShowTestRewardedAd");
  if (!AdManager::Test_LoadRewardedVideo()) return LogInfo("None is there yet: press again");
  AdManager::Test_ShowRewardedVideo([](bool success, int value) {
    LogInfo("ShowTestRewardedAd: {}; {}", YesOrNo(success), value);
    ErrorCanvas::Show(!success     ? "Reward not given"
                      : value != 0 ? "Reward given"
                                   : "Unexpected reward of 0. This may cause problems.");
  });
}
void DebugConsoleAdsTab::OverrideSeason(const std::string& seasonString) {
  LocalUserSettings::SetOverrideSeason(seasonString.empty() ? std::nullopt
                                                            : std::optional(Parse<SpecialOfferSeason>(seasonString)));
}
void DebugConsoleAdsTab::PostRemoveAdsSaleEvent() {
  LogInfo("PostRemoveAdsSaleEvent");
  NotificationManager::PostNotification(AdManager::InterstitialAdCompleted);
}
void DebugConsoleAdsTab::EnableAdAfterPurchaise() {
  engine::Preferences::Delete("lus:noAdsSettings");
  StorageManager::ClearLocalValues({"lus:noAdsSettings"});
}

void DebugConsoleAdsTab::RefreshData() {
  const auto& settings = AdManager::AdSettingsData();
  const auto seconds = [](float value) { return FormatText("{0:F2}", {value}); };
  Say(*newSession, "New Session : ", YesOrNo(AdManager::sessionState()));
  Say(*offlineTimer, "OfflineTimer : ", seconds(settings.timeOffline));
  Say(*firstADShowTimer, "FirstAdTimer : ", seconds(settings.firstShowInterstitialTime));
  Say(*reccuringAdShowTimer, "ReccuringAdTimer : ", seconds(settings.recurringInterstitialTimer));
  Say(*banerState, "BannerState : ", YesOrNo(AdManager::GetBanerState()));
  Say(*interstiitialStateText, "Inter Ready : ", YesOrNo(AdManager::GetInterStitialState()));
  Say(*interstitialTime, "InterTimeBetweenShow : ", seconds(AdManager::GetInterstitialTime()));
  Say(*timeToShowAD, "Time To Shoe AD: ", seconds(AdManager::GetTimeToShoeAD()));
  Say(*activePlacementsText, "Active placements : ", PlacementNames(settings.activeInterstitialPlacements));
  Say(*isValidSession, "IsValidSessionForAds: ", YesOrNo(AppController::IsValidSessionForAds()));
}

void DebugConsoleAdsTab::StartADTracking() {
  const bool wasRunning = updateDataCorotine.Running();
  updateDataCorotine.Stop();
  if (!wasRunning) updateDataCorotine = StartRoutine(UpdateLabels());
  startADTracking->SetText(wasRunning ? "StartTracking" : "StopTracking");
}
engine::Routine DebugConsoleAdsTab::UpdateLabels() {
  for (;; co_await engine::NextFrame()) {
    Say(*interstitialTime, "InterTimeBetweenShow : ", fmt::format("{:.7g}", AdManager::GetInterstitialTime()));
    Say(*timeToShowAD, "TimeToShoeAD : ", fmt::format("{:.7g}", AdManager::GetTimeToShoeAD()));
  }
}

class DebugOfferWallsButton : public Component {
  void Created() override {
    _btn = Owner().Get<Button>();
    _btn->clicked = [] { OfferWallsManager::PresentOfferWall().Forget(); };
  }
  void Frame() override {
    const bool isAvailable = OfferWallsManager::IsAvailable();
    const auto title = (isAvailable ? "Present Offer Wall: " : "Offer wall unavailable: ") +
                       OfferWallsManager::DebugProviderIdentifier();
    _btn->interactable = isAvailable;
    if (std::exchange(_title, title) != title) _btn->SetText(title);
  }
  Ref<Button> _btn;
  std::string _title;
};
REGISTER(DebugOfferWallsButton)
}
