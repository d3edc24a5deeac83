#include "app/LocalUserSettings.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/AuthorizationFlow.hpp"
#include "services/social/apple.hpp"

namespace cribbage {
using Result = AuthorizationResultData;

engine::Task<Result> AppleAuthorizationFlow::ConnectToAccountFramework() {
  const auto login = co_await services::TheAppleSignIn().LogIn();
  if (!login.error.empty()) {
    Log("Error");
    co_return Error(login.error);
  }
  Log("good");
  _identityToken = login.identityToken, displayName = login.displayName;
  co_return Result();
}
// A player who is known by Facebook has chosen this account already.
bool AppleAuthorizationFlow::IsComparedWith() const {
  return !AuthorizationManager::Instance().AccountInfo().LoginedToFacebook;
}
BackendTask<EmptyResult> AppleAuthorizationFlow::LinkIdentity(bool force) {
  const auto link = co_await LinkAppleToAccountCommand::Link(_identityToken, force);
  if (link.result && !force) PlayFabManager::LogEvent("linked_free_apple_account");
  co_return link;
}
bool AppleAuthorizationFlow::IsLinked() const { return AuthorizationManager::Instance().AccountInfo().LoginedToApple; }
// The name is the account's that stays: kept before, it would go with the one given up.
void AppleAuthorizationFlow::Ended(const Result& result) {
  if (result.state == EnumAuthorizationResultState::success && !displayName.empty())
    LocalUserSettings::nameAtApple.Set(displayName);
}
}
