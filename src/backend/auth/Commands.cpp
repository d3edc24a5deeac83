/*
 * Turns the back end's callback calls into tasks that can be awaited. The login, link and unlink
 * commands go to PlayFabManager through Ask, which fills a BackendAnswer with either the result or
 * the error, so a refusal comes back as an ordinary answer and not as an exception.
 * AccountInfoCommand keeps to a plain callback.
 */
#include "backend/auth/Commands.hpp"

#include "app/logs/LogicLog.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"

namespace cribbage {
template <class T, class F>
static BackendTask<T> Ask(F ask) {
  // Both callbacks hold copies of this completion, so the answer may come long after Ask has
  // returned.
  const engine::Completion<BackendAnswer<T>> answer;
  ask([answer](const T& result) { answer.Set({.result = result, .error = {}}); },
      [answer](const PlayFabError& error) { answer.Set({.result = {}, .error = error}); });
  return answer.Get();
}
// The callbacks go behind the call's own arguments, and the comma is dropped where there are none:
// UnlinkApple(succeeded, failed), but LinkApple(identityToken, forceLink, succeeded, failed).
// Capturing by reference works because Ask runs the lambda before it returns.
#define ASK(T, call, ...) \
  Ask<T>([&](auto succeeded, auto failed) { PlayFabManager::call(__VA_ARGS__ __VA_OPT__(, ) succeeded, failed); })

BackendTask<LoginResult> LoginWithFaceBookIDCommand::Login(const std::string& accessToken, const InfoRequest& info) {
  return ASK(LoginResult, LoginWithFacebookID, accessToken, info);
}
BackendTask<LoginResult> LoginWithAppleCommand::Login(const std::string& identityToken, const InfoRequest& info) {
  return ASK(LoginResult, LoginWithApple, identityToken, info);
}
BackendTask<EmptyResult> LinkFacebookToAccountCommand::Link(const std::string& accessToken, bool forceLink) {
  return ASK(EmptyResult, LinkFacebookID, accessToken, forceLink);
}
BackendTask<EmptyResult> LinkAppleToAccountCommand::Link(const std::string& identityToken, bool forceLink) {
  return ASK(EmptyResult, LinkApple, identityToken, forceLink);
}
BackendTask<EmptyResult> LinkCustomIDToAccountCommand::LinkCustomID() {
  return ASK(EmptyResult, LinkCustomID, AuthorizationManager::CustomID());
}
BackendTask<EmptyResult> UnlinkCommand::KeepCut() {
  return Ask<EmptyResult>([](auto succeeded, auto failed) {
    // One callback with two pointers reports both ends here; a null error means that the result
    // can be read.
    PlayFabManager::UpdateUserData({{CutKey, "true"}}, [=](const EmptyResult* result, const PlayFabError* error) {
      error ? failed(*error) : succeeded(*result);
    });
  });
}
BackendTask<EmptyResult> UnlinkCommand::CustomID() {
  return ASK(EmptyResult, UnlinkCustomID, AuthorizationManager::CustomID());
}
BackendTask<EmptyResult> UnlinkCommand::Facebook() { return ASK(EmptyResult, UnlinkFacebookAccount); }
BackendTask<EmptyResult> UnlinkCommand::Apple() { return ASK(EmptyResult, UnlinkApple); }

// A failure is only logged and callBack is not called, so nobody should depend on hearing back.
void AccountInfoCommand::GetAccountInfo(std::function<void(const UserAccountInfo&)> callBack) {
  AuthorizationLogComponent::Instance().AddLog("GetAccountinfo");
  PlayFabManager::GetAccountInfo(
      [callBack](const GetAccountInfoResult& result) { callBack(result.AccountInfo); },
      [](const PlayFabError& error) { AuthorizationLogComponent::Instance().AddLog("GetInfoErrorListener", error); });
}
}
