#pragma once
#include "app/records/PlayFab.hpp"
#include "engine/task.hpp"

// What the logins ask of the back end.
namespace cribbage {
template <class T>
struct BackendAnswer {
  std::optional<T> result;
  PlayFabError error;  // without a result
  // Nobody knows whether it was done.
  bool WasLost() const {
    return !result &&
           (error.Error == PlayFabErrorCode::ConnectionError || error.Error == PlayFabErrorCode::ServiceUnavailable);
  }
};
template <class T>
using BackendTask = engine::Task<BackendAnswer<T>>;
using InfoRequest = GetPlayerCombinedInfoRequestParams;

// These two never create an account, and leave the player where he is: they only tell of the identity's account.
struct LoginWithFaceBookIDCommand {
  static BackendTask<LoginResult> Login(const std::string& accessToken, const InfoRequest& infoRequestParams);
};
struct LoginWithAppleCommand {
  static BackendTask<LoginResult> Login(const std::string& identityToken, const InfoRequest& infoRequestParams);
};
// Forced, an identity is taken from the account that has it.
struct LinkFacebookToAccountCommand {
  static BackendTask<EmptyResult> Link(const std::string& accessToken, bool forceLink);
};
struct LinkAppleToAccountCommand {
  static BackendTask<EmptyResult> Link(const std::string& identityToken, bool forceLink);
};
// Gives this device to the account that an identity has just told of, else to the player's own.
struct LinkCustomIDToAccountCommand {
  static BackendTask<EmptyResult> LinkCustomID();
};
struct UnlinkCommand {
  static constexpr auto CutKey = "loginsCut";  // in the account's data: its player has deleted it somewhere
  static BackendTask<EmptyResult> KeepCut();
  static BackendTask<EmptyResult> CustomID();
  static BackendTask<EmptyResult> Facebook();
  static BackendTask<EmptyResult> Apple();
};
struct AccountInfoCommand {
  static void GetAccountInfo(std::function<void(const UserAccountInfo&)> callBack);
};
}
