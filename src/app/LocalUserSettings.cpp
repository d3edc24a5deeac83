#include "app/LocalUserSettings.hpp"

#include "app/StorageManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
// Any stored value as yes or no: older versions kept numbers and texts too.
static bool LocalBool(std::string_view name) {
  const Json* value = StorageManager::LocalValue(name);
  if (!value || value->is_null()) return false;
  if (value->is_boolean()) return value->get<bool>();
  if (value->is_number()) return value->get<double>() != 0;
  return value->is_string() && (*value == "True" || *value == "true");
}

void LocalUserSettings::RemoveAllTemporarySavedData() {
  for (auto& setting : {ActiveTemporaryGoal, LastActiveTemporaryGoal, WeeklyGoalDifficulty}) setting.Set({});
}

static constexpr auto kLanguageKey = "PreferredLanguage", kSeasonKey = "overrideSeason";
DeviceLanguage LocalUserSettings::PreferredLanguage() {
  const auto language = DeviceLanguage(engine::Preferences::Int(kLanguageKey, int(DeviceLanguage::Unknown)));
  return IsMember(language) ? language : DeviceLanguage::Unknown;
}
void LocalUserSettings::SetPreferredLanguage(DeviceLanguage language) { Setting<int>{kLanguageKey}.Set(int(language)); }

std::optional<SpecialOfferSeason> LocalUserSettings::OverrideSeason() {
  const auto name = Setting<OptionalText>{kSeasonKey}.Get();
  if (!name || name->empty()) return {};
  return Parse<SpecialOfferSeason>(*name);
}
void LocalUserSettings::SetOverrideSeason(std::optional<SpecialOfferSeason> season) {
  Setting<OptionalText>{kSeasonKey}.Set(season ? OptionalText(Name(*season)) : std::nullopt);
}

int LocalUserSettings::GetTestBucket(const std::string& testName) {
  return engine::Preferences::Int("abt:" + testName, -1);
}
void LocalUserSettings::SetTestBucket(const std::string& testName, int bucket) {
  engine::Preferences::Set("abt:" + testName, bucket);
  engine::Preferences::Save();
}

static constexpr auto kFacebookKey = "AutoLoginToFacebook";
bool LocalUserSettings::HasLoggedInToFacebook() {
  if (engine::Preferences::Has(kFacebookKey)) return Setting<bool>{kFacebookKey}.Get();
  // Older versions kept it among the local values.
  if (StorageManager::HasLocalValues({kFacebookKey})) return LocalBool(kFacebookKey);
  SetHasLoggedInToFacebook(false);
  return false;
}
void LocalUserSettings::SetHasLoggedInToFacebook(bool value) { Setting<bool>{kFacebookKey}.Set(value); }

// Another account hasn't bought it; its inventory says so when it has.
static constexpr Setting<bool> kNoAds{"lus:noAdsSettings", kOfPlayer};
static constexpr auto keyRestorePurchaiseState = "lus:restorePurchaiseSuccessful",
                      LastFacebookLoginPromptSessionKey = "LastFBLoginPromptSession",
                      FTUEFacebookLoginDisplayedKey = "FTUEFacebookLoginDisplayed";
bool LocalUserSettings::IsNoAdsPurchased() { return kNoAds.Get(); }
void LocalUserSettings::SetIsNoAdsPurchased(bool value) { kNoAds.Set(value); }
bool LocalUserSettings::IsPurchaseRestored() { return StorageManager::LocalValue<bool>(keyRestorePurchaiseState); }
void LocalUserSettings::SetIsPurchaseRestored(bool value) {
  StorageManager::SetLocalValue(keyRestorePurchaiseState, value);
}
int64_t LocalUserSettings::LastFacebookLoginPromptSession() {
  return StorageManager::LocalValue<int64_t>(LastFacebookLoginPromptSessionKey);
}
void LocalUserSettings::SetLastFacebookLoginPromptSession(int64_t session) {
  StorageManager::SetLocalValue(LastFacebookLoginPromptSessionKey, session);
}
bool LocalUserSettings::FTUEFacebookLoginDisplayed() { return LocalBool(FTUEFacebookLoginDisplayedKey); }
void LocalUserSettings::SetFTUEFacebookLoginDisplayed(bool value) {
  StorageManager::SetLocalValue(FTUEFacebookLoginDisplayedKey, value);
}

const char* LocalUserSettings::GetIOSVersion() {
  constexpr auto version = "15.4.1";
  ServiceLogCommand::Instance().AddLog(fmt::format("versionFull {0} iosVersion: {0}", version));
  return version;
}

constexpr auto kFirstToLogIn = "?";
void LocalUserSettings::NewUserCheck::RecordInstall(const std::string& playerId) {
  InstallPlayFabID.Set(playerId.empty() ? kFirstToLogIn : playerId);
}
bool LocalUserSettings::NewUserCheck::CheckAtNewUser(const std::string& playerId) {
  if (!playerId.empty() && InstallPlayFabID.Get() == kFirstToLogIn) InstallPlayFabID.Set(playerId);
  const bool same = InstallPlayFabID.Get() == playerId;
  IsNewUserFor185Builds.Set(same);
  return same;
}
}
