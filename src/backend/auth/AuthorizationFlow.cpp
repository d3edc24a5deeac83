/*
 * Ties a login from outside to the player's account, one run at a time, and settles which account
 * this device ends up with. Authorize logs the player in, signs in to the network and goes on to
 * LinkToPlayer, where Attach starts directly. If an unforced link finds the identity taken,
 * Claimed has both accounts compared and either forces the identity over or moves the device. When
 * an answer is lost, the flow logs in again and goes by what the account then says.
 */
#include "backend/auth/AuthorizationFlow.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"

namespace cribbage {
using Result = AuthorizationResultData;
using enum EnumAuthorizationResultState;

void AuthorizationFlow::Log(const std::string& message) const {
  AuthorizationLogComponent::Instance().AddLog(TypeName() + " " + message);
}
void AuthorizationFlow::TellAttempt(const char* result) const {
  AnalyticsManager::Login_LoginAttemptResult(TypeName() + result);
}

// One at a time, of whatever type: two that move the same device would never agree.
static bool isRunning = false;
bool AuthorizationFlow::IsAnyRunning() { return isRunning; }
template <class F>
static engine::Task<> InTurn(F run, IAuthorizationFrlow::Callback callBack) {
  // Nothing may be awaited between this wait and setting the flag, or two waiting runs could both
  // get through.
  co_await engine::Until([] { return !isRunning; });
  isRunning = true;
  Result result;
  // A thrown std::exception becomes an error result, so the flag is still cleared and the callback
  // still called; otherwise later runs would wait for good.
  try {
    result = co_await run();
  } catch (const std::exception& problem) {
    result = {error, problem.what()};
  }
  // Cleared before the callback, so this run no longer counts in IsAnyRunning() when the callback
  // asks.
  isRunning = false;
  callBack(result);
}
void AuthorizationFlow::StartAuthorization(Callback callBack) {
  InTurn([this] { return Authorize(); }, std::move(callBack)).Forget();
}
void AuthorizationFlow::Attach(Callback callBack) {
  InTurn([this] { return LinkToPlayer(); }, std::move(callBack)).Forget();
}

// Turns the two callbacks into one string: empty for a login that worked, else the error.
static engine::Task<std::string> LoginPlayer() {
  const engine::Completion<std::string> ended;
  AuthorizationManager::Instance().LoginPlayer([ended] { ended.Set(); },
                                               [ended](const std::string& error) { ended.Set(error); });
  return ended.Get();
}
engine::Task<Result> AuthorizationFlow::Authorize() {
  Log("Start sync process with acoount");
  if (const auto problem = co_await LoginPlayer(); !problem.empty()) co_return Error(problem);
  // LinkToPlayer calls Ended itself, so Authorize calls it only when the sign-in has failed or was
  // cancelled.
  const Result connected = co_await ConnectToAccountFramework();
  if (connected.state == success) co_return co_await LinkToPlayer();
  Ended(connected);
  co_return connected;
}

engine::Task<Result> AuthorizationFlow::LinkToPlayer() {
  Result result;
  if (IsComparedWith()) {
    const auto link = co_await LinkIdentity(false);
    if (link.result)
      TellAttempt("_NewLogin_Success");
    else if (link.WasLost())
      result = co_await IsLinkedAfterAll() ? Result() : Error(link.error.ErrorMessage);
    else
      result = co_await Claimed(link.error);
  } else
    result = co_await AttachLoadedAccountToCurrentCustomID();
  Ended(result);
  co_return result;
}
// Without an answer only the account itself can tell.
engine::Task<bool> AuthorizationFlow::IsLinkedAfterAll() {
  // The order matters below: co_await binds tighter than &&, so IsLinked() is read only after
  // Relogin() has succeeded.
  Log("Ask the account what has become of the link");
  co_return co_await Relogin() && IsLinked();
}
engine::Task<bool> AuthorizationFlow::Relogin() {
  const engine::Completion<bool> ended;
  AuthorizationManager::Instance().ReconnectionWithCurrentCustomID(
      [ended](const PlayFabSigninResult& result) { ended.Set(result.IsSuccess()); });
  const bool isLoggedIn = co_await ended.Get();
  if (!isLoggedIn) AppController::StartLoginProcess(0);  // it goes on trying
  co_return isLoggedIn;
}

engine::Task<Result> AuthorizationFlow::Claimed(PlayFabError refusal) {
  using enum PlayFabErrorCode;
  // Only the three "claimed" codes lead to a comparison; any other refusal ends the flow with its
  // name.
  const auto code = refusal.Error;
  if (code != LinkedAccountAlreadyClaimed && code != LinkedDeviceAlreadyClaimed &&
      code != LinkedIdentifierAlreadyClaimed) {
    Log("Check link error " + refusal.ErrorName);
    co_return Error(refusal.ErrorName);
  }
  Log("Already used by another account");
  PlayFabManager::LogEvent("already_linked", {{"account", TypeName()}, {"error", refusal.ErrorName}});
  const std::string currenctPlayFabID = PlayFabManager::PlayFabId();
  // Has to come before LinkCurrentPlayerToLoaded, which gives the device to the account that this
  // login has told of.
  const ChoosenResultData chosen = co_await _choosenFlow->ChoosePlayer(IdentityToken());
  AuthorizationLogComponent::Instance().AddLog(TypeName() + " Chosen account is Finished", chosen);
  if (!chosen.error.empty()) co_return Error(chosen.error);
  Json event{{"type", TypeName()}, {"data", ToJson(chosen)}};
  if (chosen.choosenCurrent) {
    PlayFabManager::LogEvent("link_account_to_player", event);
    co_return co_await AttachLoadedAccountToCurrentCustomID();
  }
  event["old_pf_id"] = currenctPlayFabID;
  PlayFabManager::LogEvent("link_player_to_account", event);
  co_return co_await LinkCurrentPlayerToLoaded(chosen.loadedId);
}

engine::Task<Result> AuthorizationFlow::AttachLoadedAccountToCurrentCustomID() {
  Log("link to current customID");
  const auto link = co_await LinkIdentity(true);
  // A lost answer may hide a link that was made, so the account is asked; after a plain refusal it
  // is not.
  const bool isLinked = link.result || (link.WasLost() && co_await IsLinkedAfterAll());
  Log(isLinked ? "account is linked to current custom ID" : "is not linked to current custom ID");
  TellAttempt(isLinked ? "_ReturningLogin_Success" : "_ReturningLogin_Failed");
  co_return isLinked ? Result() : Error(link.error.ErrorMessage);
}

// A device that has moved logs in again, so that nothing of the former player is left.
engine::Task<Result> AuthorizationFlow::LinkCurrentPlayerToLoaded(std::string loadedId) {
  Log("Link current custom ID to another account");
  const auto link = co_await LinkCustomIDToAccountCommand::LinkCustomID();
  const bool mayHaveMoved = link.WasLost() || link.error.Error == PlayFabErrorCode::AccountAlreadyLinked;
  if (link.result) PlayFabManager::LinkedToAlreadyCreatedAccount();
  if (link.result || mayHaveMoved) co_await Relogin();
  // Without a clear yes, the id after the new login decides: if it equals loadedId the move counts
  // as done, and if it is still the old player's, the link's error is returned.
  const bool hasMoved = link.result || (mayHaveMoved && PlayFabManager::PlayFabId() == loadedId);
  Log(hasMoved ? "reconected to get data from new account" : "error linked " + link.error.ErrorMessage);
  TellAttempt(hasMoved ? "_ReturningLogin_Success" : "_ReturningLogin_Failed");
  co_return hasMoved ? Result() : Error(link.error.ErrorMessage);
}
}
