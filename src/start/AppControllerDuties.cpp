#include "ads/FirstTimeAdsABController.hpp"
#include "analytics/AnalyticsManager.hpp"
#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/Singletons.hpp"
#include "app/StorageManager.hpp"
#include "app/TestFlightUtility.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/ABTestManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "engine/preferences.hpp"
#include "engine/sound.hpp"
#include "opponents/AILevelSelector.hpp"
#include "opponents/AIProfileStore.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/crash_reporter.hpp"
#include "services/push.hpp"
#include "store/club/ClubSubscriptionManager.hpp"

// What the controller does once at start and at each login, and the settings that have no better home.
namespace cribbage {
using engine::Preferences;
using Variable = ABTestPredefinedVariable;
static bool disableAdsForSpenders = true;

static engine::Routine AskForConsent() {
  co_await engine::EndOfFrame();
  ConsentServiceManager::ShowConsentFlowByPlace(ConsentServiceABTestStringHolder::INTRO_ANIMATION_LOCATION);
}

engine::Task<> AppController::Initialize() {
  shared = this;
  SetNormalFramerate();
  CoroutineHelper::Instance().StartRoutine(AskForConsent());
  services::ThePushService().Start(AppSettings::Text("pushServiceId"), [](const std::string& opened) {
    LogInfo("OneSignal.HandleNotificationOpened: {}", opened);
  });
  const Json* volume = StorageManager::LocalValue("volumeLevel");
  SetVolumeLevel(volume && volume->is_number_unsigned() ? volume->get<unsigned>() : 2);
  NotificationManager::AddObserver(this, Notifications::UserSwitched, [] {
    PlayerData::ForgetAccount();
    NotificationManager::PostNotification(PlayerChangedNotification);
  });
  NotificationManager::AddObserver(this, Notifications::PlayfabLogin, &AppController::OnBackendLogin);
  UpdateCurrentState(ApplicationState::Loading);
  AnalyticsManager::SetIsRunningFTUE(false);
  AIProfileStore::LoadStatic(AILevelSelector::SharedInstance().DDAIFiles());
  return engine::Finished();
}

void AppController::OnBackendLogin() {
  std::map<std::string, std::string> tags = {
      {"user_type", StatisticsManager::TotalDollarsSpent() != 0 ? "Payer" : "Nonpayer"},
      {"tutorial_status", ABTestTutorialGameCount::IsTutorialGamesEnded() ? "Complete" : "Incomplete"},
      {"user_id", PlayFabManager::PlayFabId()},
      {"level", std::to_string(LevelManager::level())}};
  if (const auto tournament = VariableManager::GetVariable(Variable::Tournament, "Default"); tournament != "Default")
    tags["tournament_id"] = tournament;
  if (IsDebug()) tags["is_test"] = "true";
  if (FacebookManager::IsSignedIn()) tags["user_name"] = FacebookManager::CurrentUser().first_name;
  services::ThePushService().SendTags(tags);
  ABTestManager::GetDailyGoalDropTableIdentifier();  // draws the player's bucket
  disableAdsForSpenders = VariableManager::GetVariable(Variable::DisableAdsForSpenders, true);
  FirstTimeAdsABController::CheckVariable();
  services::TheCrashReporter().userMetadata["playFab_player_id"] = PlayFabManager::PlayFabId();
}

bool AppController::IsDebug() {
  return TestFlightUtility::IsTestFlightBuild() || PlayFabManager::HasPlayerTag("Debug");
}

bool AppController::AdsDisable() {
  const int spent = StatisticsManager::TotalDollarsSpent();
  const bool bought = LocalUserSettings::IsNoAdsPurchased(),
             inClub = ClubSubscriptionManager::CheckNoAdsBenefitsModifier();
  const bool clubReady = ClubSubscriptionManager::IsInitialized();
  const int enough = int(PlayFabManager::TitleData().configuration->settings.DisableAdsSpendThreshold);
  const bool disabled =
      (disableAdsForSpenders && spent >= enough) || bought || inClub ||
      (!clubReady && VariableManager::GetVariable(Variable::HackDisableAdsIfSubsNotInitialized, false));
  const auto name = [](bool is) { return is ? "True" : "False"; };
  LogInfo(
      "[AdsDisable] TotalDollarsSpent: {} IsNoAdsPurchased: {} CheckNoAdsBenefitsModifier: {} "
      "ClubSubscriptionManagerInitialized: {}",
      spent, name(bought), name(inClub), clubReady ? "True" : "");  // empty without a subscription
  return disabled;
}
bool AppController::IsValidSessionForAds() { return FirstTimeAdsABController::IsFirstShowRoundValid(); }
bool AppController::IsPaidUser() { return LocalUserSettings::hasPaid.Get(); }
bool AppController::NeedShowTutorial() { return Preferences::Int("AppController.NeedShowTutorial") == 1; }
void AppController::SetShowTutorialRequirement(bool require) {
  Preferences::Set("AppController.NeedShowTutorial", int(require));
}
bool AppController::hasCompletedFTUE() { return ABTestTutorialGameCount::IsTutorialGamesEnded(); }

int AppController::VolumeLevel() {
  const float volume = engine::Sound::Volume();
  return volume <= 0 ? 0 : volume <= .25f ? 1 : volume <= .5f ? 2 : 3;
}
void AppController::SetVolumeLevel(unsigned level) {
  static constexpr float volumes[] = {0, .25f, .5f, 1};
  if (level > 3) level = 0;
  engine::Sound::SetVolume(volumes[level]);
  StorageManager::SetLocalValue("volumeLevel", level);
  NotificationManager::PostNotification(shared.Get(), Notifications::SoundUpdated);
}

void AppController::SetNormalFramerate() { engine::TheWorld().frameRate = 30; }
void AppController::SetLowFramerate() { engine::TheWorld().frameRate = 1; }
void AppController::ResetApplication(bool keepsTitle) {
  const auto title = LocalUserSettings::lastPlayFabTitleId.Get();
  PlayerData::ForgetAccount();
  if (keepsTitle) LocalUserSettings::lastPlayFabTitleId.Set(title);
  Preferences::Close();  // what screens and services still write on their way out is lost on purpose
  SetAciveGame({});
  NotificationManager::PostNotification(PlayerChangedNotification);
  engine::TheWorld().isOver = true;
}
}
