/*
 * Supplies the Facebook side of the authorization flow: signing in, linking the access token and
 * tidying up at the end. The sign-in tries a known session first and falls back to the login UI,
 * and its outcome is reduced to success, cancel or error for the base class.
 */
#include "analytics/AnalyticsManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/AuthorizationFlow.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
using Result = AuthorizationResultData;

// Read anew at each call, so a run begun through Attach, which skips the sign-in here, uses the
// manager's token as well.
std::string FacebookAuthorizationFlow::IdentityToken() const { return FacebookManager::AccessToken(); }

static engine::Task<FacebookSigninResult> SignInOrAsk() {
  const engine::Completion<FacebookSigninResult> ended;
  const auto answer = [ended](const FacebookSigninResult& result) { ended.Set(result); };
  const bool isKnown = FacebookManager::SignIn([=](const FacebookSigninResult& result) {
    // An invalid token is answered by signing out and asking the player; that second answer goes
    // straight through, so there is one retry at most.
    if (!result.IsInvalidToken()) return answer(result);
    AuthorizationLogComponent::Instance().ErrorInLogic("FB hasInvalidToken");
    FacebookManager::Signout();
    FacebookManager::ShowLoginUI(answer);
  });
  if (!isKnown) FacebookManager::ShowLoginUI(answer);
  return ended.Get();
}
engine::Task<Result> FacebookAuthorizationFlow::ConnectToAccountFramework() {
  const FacebookSigninResult login = co_await SignInOrAsk();
  if (login.IsSuccess()) co_return Result();
  // Cancelling gets a state of its own and no text, so that it can be told from an error.
  if (login.IsCancelled) {
    Log("IsCancelled");
    AnalyticsManager::Login_LoginAttemptResult("FB_ReturningLogin_Failed");
    co_return Result{EnumAuthorizationResultState::cancel, ""};
  }
  AuthorizationLogComponent::Instance().ErrorInLogic("Error in FB");
  co_return Error(login.ErrorMessage());
}
BackendTask<EmptyResult> FacebookAuthorizationFlow::LinkIdentity(bool force) {
  if (!force) PlayFabManager::LogEvent("linked_free_facebook_account");
  return LinkFacebookToAccountCommand::Link(IdentityToken(), force);
}
bool FacebookAuthorizationFlow::IsLinked() const {
  return AuthorizationManager::Instance().AccountInfo().LoginedToFacebook;
}
// Signed in to the network without a linked account, the player would never be offered a login again.
void FacebookAuthorizationFlow::Ended(const Result& result) {
  // A cancel is no success either: the flag is cleared and the player signed out.
  const bool succeeded = result.state == EnumAuthorizationResultState::success;
  LocalUserSettings::SetHasLoggedInToFacebook(succeeded);
  if (!succeeded) FacebookManager::Signout();
}
}
