#include "backend/PlayFabManager.hpp"

#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/SessionManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabShared.hpp"
#include "backend/PlayerSegmentsManager.hpp"
#include "base/guid.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;

PlayFabShared& ThePlayFab() {
  static auto& shared = *new PlayFabShared;
  return shared;
}
void PlayFabLog(const std::string& message) { LogDebug("PlayFabManager: {}", message); }

engine::Task<> PlayFabManager::Initialize() {
  const auto& titleId = LocalUserSettings::lastPlayFabTitleId;
  if (titleId.Get().value_or("").empty()) titleId.Set(DefaultTitleId());
  ComponentManager::TryAddServiceToList(*this);
  PlayerSegmentsManager::Instance();  // hears the first login
  return engine::Finished();
}
// The preferences carry what is written to the disk at the end of the frame.
void PlayFabManager::Update() { PlayFabDataStore::Save(); }

std::string PlayFabManager::DefaultTitleId() {
  return AppSettings::Text(AppController::IsDebug() ? "backendTitleDev" : "backendTitleLive");
}
bool PlayFabManager::IsLoggedIn() { return ThePlayFab().currentState == State::LoggedIn; }
bool PlayFabManager::IsClientLoggedIn() { return PlayFabClient::IsClientLoggedIn(); }
bool PlayFabManager::IsNewAccount() { return ThePlayFab().isNewAccount && !ThePlayFab().isLinkedAccount; }
void PlayFabManager::LinkedToAlreadyCreatedAccount() { ThePlayFab().isLinkedAccount = true; }
void PlayFabManager::UpdateCurrentState(State state) {
  if (std::exchange(ThePlayFab().currentState, state) != state)
    NotificationManager::PostNotification(StateChangedNotification);
}
std::string PlayFabManager::PlayFabId() { return ThePlayFab().PlayFabId; }
void PlayFabManager::SetPlayFabId(const std::string& id) { ThePlayFab().PlayFabId = id; }
const std::optional<PlayerProfileModel>& PlayFabManager::PlayerProfile() { return PlayFabDataStore::playerProfile(); }
const cribbage::TitleData& PlayFabManager::TitleData() { return PlayFabDataStore::titleData(); }

template <class Result, class Request>
static void Ask(const std::string& operation, const Request& request, PlayFabManager::OnResult<Result> succeeded,
                PlayFabManager::OnError failed) {
  PlayFabClient::Call<Result>(operation, request, [=](const Result* result, const PlayFabError* error) {
    if (error && failed) failed(*error);
    if (result && succeeded) succeeded(*result);
  });
}
static Json LoginRequest(const char* token, const std::string& value, const PlayFabManager::InfoRequest& info) {
  return {{"TitleId", LocalUserSettings::lastPlayFabTitleId.Get().value_or("")},
          {token, value},
          {"CreateAccount", false},
          {"InfoRequestParameters", ToJson(info)}};
}
void PlayFabManager::LoginWithFacebookID(const std::string& accessToken, const InfoRequest& info,
                                         OnResult<LoginResult> resultCallback, OnError errorCallback) {
  Ask("LoginWithFacebook", LoginRequest("AccessToken", accessToken, info), std::move(resultCallback),
      std::move(errorCallback));
}
void PlayFabManager::LoginWithApple(const std::string& identityToken, const InfoRequest& info,
                                    OnResult<LoginResult> resultCallback, OnError errorCallback) {
  Ask("LoginWithApple", LoginRequest("IdentityToken", identityToken, info), std::move(resultCallback),
      std::move(errorCallback));
}
void PlayFabManager::LinkCustomID(const std::string& customId, OnResult<EmptyResult> resultCallback,
                                  OnError errorCallback) {
  Ask("LinkCustomID", Json{{"CustomId", customId}, {"ForceLink", true}}, std::move(resultCallback),
      std::move(errorCallback));
}
void PlayFabManager::LinkFacebookID(const std::string& accessToken, bool forceLink,
                                    OnResult<EmptyResult> resultCallback, OnError errorCallback) {
  Ask("LinkFacebookAccount", Json{{"AccessToken", accessToken}, {"ForceLink", forceLink}}, std::move(resultCallback),
      std::move(errorCallback));
}
void PlayFabManager::LinkApple(const std::string& identityToken, bool forceLink, OnResult<EmptyResult> resultCallback,
                               OnError errorCallback) {
  Ask("LinkApple", Json{{"IdentityToken", identityToken}, {"ForceLink", forceLink}}, std::move(resultCallback),
      std::move(errorCallback));
}
void PlayFabManager::UnlinkCustomID(const std::string& customId, OnResult<EmptyResult> resultCallback,
                                    OnError errorCallback) {
  Ask("UnlinkCustomID", Json{{"CustomId", customId}}, std::move(resultCallback), std::move(errorCallback));
}
void PlayFabManager::UnlinkFacebookAccount(OnResult<EmptyResult> resultCallback, OnError errorCallback) {
  Ask("UnlinkFacebookAccount", Json::object(), std::move(resultCallback), std::move(errorCallback));
}
void PlayFabManager::UnlinkApple(OnResult<EmptyResult> resultCallback, OnError errorCallback) {
  Ask("UnlinkApple", Json::object(), std::move(resultCallback), std::move(errorCallback));
}
void PlayFabManager::GetAccountInfo(OnResult<GetAccountInfoResult> resultCallback, OnError errorCallback) {
  Ask("GetAccountInfo", Json::object(), std::move(resultCallback), std::move(errorCallback));
}

constexpr auto kWithFacebook = "pfm:loggedInWithFacebook", kLoginIdentifier = "pfm:loginIdentifier";
bool PlayFabManager::HasLoggedInWithFacebook() { return Preferences::Int(kWithFacebook) != 0; }
void PlayFabManager::SetHasLoggedInWithFacebook(bool value) { Preferences::Set(kWithFacebook, int(value)); }
bool PlayFabManager::HasLoginIdentifier() { return Preferences::Has(kLoginIdentifier); }
std::string PlayFabManager::LoginIdentifier() {
  if (!HasLoginIdentifier())
    SetLoginIdentifier(SessionManager::IsFirstSession() ? NewGuid() : SystemInfoManager::AdvertisingIdentifier());
  return Preferences::Text(kLoginIdentifier);
}
void PlayFabManager::SetLoginIdentifier(const std::optional<std::string>& value) {
  if (value)
    Preferences::Set(kLoginIdentifier, *value);
  else
    Preferences::Delete(kLoginIdentifier);
}
void PlayFabManager::ResetLoginIdentifier() { SetLoginIdentifier(NewGuid()); }
}
