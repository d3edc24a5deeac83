#pragma once
#include <deque>

#include "app/NotificationName.hpp"
#include "app/Singletons.hpp"
#include "app/records/PlayFab.hpp"
#include "backend/WaitForPlayFab.hpp"

namespace cribbage {
ENUMERATION(EnumAuthorizationType, FB, SIWA)
ENUMERATION(EnumAuthorizationResultState, success, cancel, error)
struct AuthorizationResultData {
  EnumAuthorizationResultState state = EnumAuthorizationResultState::success;
  std::string error;
};

// One way to sign in with an identity from outside.
class IAuthorizationFrlow {
 public:
  using Callback = std::function<void(const AuthorizationResultData&)>;
  virtual ~IAuthorizationFrlow() = default;
  virtual EnumAuthorizationType AuthorizationType() const = 0;
  virtual void StartAuthorization(Callback callBack) = 0;
};

struct PreferencesGlossary {
  static constexpr auto PREFERENCES_KEY = "authorizationCustomID", OLD_PREFERENCES_KEY = "pfm:loginIdentifier";
};
// By what this device is known, and which identities its account has.
class AuthorizationData {
 public:
  AuthorizationData();
  const std::string& CustomID() const { return customID; }
  void SetCustomID(const std::string& id);  // kept at once; empty forgets it
  bool LoginedToFacebook = false, LoginedToApple = false;

 private:
  std::string customID;
};

// Owns the identity that the back end knows this device by, and the way to a login.
class AuthorizationManager : public SingleToneClass<AuthorizationManager> {
 public:
  AuthorizationManager();
  using Done = std::function<void()>;
  using Failed = std::function<void(const std::string& error)>;
  static constexpr NotificationName UPDATE_ACCOUNT_INFO{"ath:updateAccountInfo"};

  static const std::string& CustomID() { return Instance().data.CustomID(); }
  const AuthorizationData& AccountInfo() const { return data; }
  void StartLoginProcess(Done loginHandlers, Failed handlerError);
  void LoginPlayer(Done loginHandlers, Failed handlerError);
  void CheckOnGenerateCustomID();
  void ReconnectionWithCurrentCustomID(std::function<void(const PlayFabSigninResult&)> callBack);
  void UpdateAccountInfo(const UserAccountInfo& accountInfo);

  void LoginToFacebook(IAuthorizationFrlow::Callback handler);
  void LoginToApple(std::function<void(const std::string& error)> handler);  // empty on success
  // Links the user who has logged in to the network already, whatever comes of it.
  void AttachFacebook(Done callBack);
  IAuthorizationFrlow* operator[](EnumAuthorizationType type) const;  // null for none

 private:
  struct QueueInitializationData {
    Done successCallBack;
    Failed errorCallBack;
  };
  engine::Routine WaitForLogin();
  void Dispatch(const std::optional<std::string>& error);
  void FacebookEnded(const AuthorizationResultData& result, const IAuthorizationFrlow::Callback& handler);
  void Authorize(EnumAuthorizationType type, IAuthorizationFrlow::Callback finished);

  AuthorizationData data;
  std::vector<std::unique_ptr<IAuthorizationFrlow>> flows;
  std::deque<QueueInitializationData> waiting;
  bool isWaiting = false;
};
}
