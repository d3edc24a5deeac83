#include "backend/FaceBookSignInStart.hpp"

#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/Commands.hpp"
#include "progression/social/FacebookManager.hpp"
#include "progression/ui/ResetDialog.hpp"

namespace cribbage {
using Done = std::function<void()>;
static const auto& Log() { return AuthorizationLogComponent::Instance(); }

static void Attach(const Done& callBack) {
  if (AuthorizationManager::Instance().AccountInfo().LoginedToFacebook) {
    Log().AddLog("Player already loginned");
    return callBack();
  }
  if (PlayFabManager::GetUserDataByKey(UnlinkCommand::CutKey)) {
    Log().AddLog("The account was deleted on another device");
    FacebookManager::Signout();
    LocalUserSettings::SetHasLoggedInToFacebook(false);
    return callBack();
  }
  Log().AddLog("Login with facebook id");
  AuthorizationManager::Instance().AttachFacebook(callBack);
}
// Not asked again by itself before the player has logged in by hand.
static void GiveUp(const FacebookSigninResult& result, const Done& callBack) {
  if (result.IsCancelled)
    Log().AddLog("Cancelled FB authorization");
  else
    Log().ErrorInLogic("FB connection: " + result.ErrorMessage());
  LocalUserSettings::SetHasLoggedInToFacebook(false);
  callBack();
}
static void Ask(const Done& callBack) {
  FacebookManager::ShowLoginUI([callBack](const FacebookSigninResult& result) {
    Log().AddLog("ConnectedToFaceBookListneer");
    result.IsSuccess() ? Attach(callBack) : GiveUp(result, callBack);
  });
}
// The token that was kept is good for nothing: a new one is needed, or none at all.
static void AskAnew() {
  FacebookManager::Signout();
  FacebookManager::ShowLoginUI([](const FacebookSigninResult& result) {
    if (result.IsSuccess()) return Attach([] {});
    GiveUp(result, [] {});
    ResetDialog::ShowInLobby([](bool reset) {
      if (reset) return AppController::ResetApplication();
      Log().AddLog("Retry FB authorization");
      Ask([] {});
    });
  });
}

void FaceBookSignInStart::CheckOnOldFbLogin(Done callBack) {
  Log().AddLog("Check on OldFbLogin");
  const bool byHand = LocalUserSettings::HasLoggedInToFacebook(), isLinked = PlayFabManager::HasLoggedInWithFacebook();
  if (!byHand && !isLinked) {
    Log().AddLog("Don't have flag about fb autorization");
    return callBack();
  }
  Log().AddLog("Has flag about fb connection", Json{{"byHand", byHand}, {"linked", isLinked}});
  const bool isKnown = FacebookManager::SignIn([](const FacebookSigninResult& result) {
    Log().AddLog("FaceBookSignInListener");
    if (result.IsInvalidToken()) return AskAnew();
    if (result.IsSuccess()) return Attach([] {});
    Log().ErrorInLogic("FaceBookSignIn with old account");
  });
  if (isKnown || !byHand) return callBack();  // the profile loads while the game goes on
  Ask(callBack);
}
}
