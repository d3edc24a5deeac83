#pragma once
#include "backend/AuthorizationManager.hpp"
#include "backend/auth/CompareAccountFlow.hpp"

namespace cribbage {
// Gives a guest's account an identity from outside. Where that one has an account already, the better of the two stays,
// and both the identity and this device lead to it.
class AuthorizationFlow : public IAuthorizationFrlow, public engine::RoutineOwner {
 public:
  using Result = AuthorizationResultData;
  void StartAuthorization(Callback callBack) override;
  // From where somebody has logged in to the network.
  void Attach(Callback callBack);
  static bool IsAnyRunning();  // until it ends, nobody knows which account stays

 protected:
  explicit AuthorizationFlow(std::unique_ptr<CompareAccountFlow> choosenFlow) : _choosenFlow(std::move(choosenFlow)) {}
  virtual std::string IdentityToken() const = 0;
  virtual engine::Task<Result> ConnectToAccountFramework() = 0;
  virtual BackendTask<EmptyResult> LinkIdentity(bool force) = 0;
  virtual bool IsLinked() const = 0;                    // as the account last told
  virtual bool IsComparedWith() const { return true; }  // no: the identity is taken for the player's account
  virtual void Ended(const Result&) {}
  static Result Error(const std::string& text) { return {EnumAuthorizationResultState::error, text}; }
  void Log(const std::string& message) const;  // behind the type's name

 private:
  engine::Task<Result> Authorize();
  engine::Task<Result> LinkToPlayer();
  engine::Task<Result> Claimed(PlayFabError refusal);
  engine::Task<Result> AttachLoadedAccountToCurrentCustomID();
  engine::Task<Result> LinkCurrentPlayerToLoaded(std::string loadedId);
  engine::Task<bool> IsLinkedAfterAll();
  engine::Task<bool> Relogin();
  std::string TypeName() const { return std::string(Name(AuthorizationType())); }
  void TellAttempt(const char* result) const;

  const std::unique_ptr<CompareAccountFlow> _choosenFlow;
};

class FacebookAuthorizationFlow : public AuthorizationFlow {
 public:
  FacebookAuthorizationFlow() : AuthorizationFlow(std::make_unique<CompareFacebookAccountFlow>()) {}
  EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::FB; }

 private:
  std::string IdentityToken() const override;
  engine::Task<Result> ConnectToAccountFramework() override;
  BackendTask<EmptyResult> LinkIdentity(bool force) override;
  bool IsLinked() const override;
  void Ended(const Result& result) override;
};

class AppleAuthorizationFlow : public AuthorizationFlow {
 public:
  AppleAuthorizationFlow() : AuthorizationFlow(std::make_unique<CompareAppleAccountFlow>()) {}
  EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::SIWA; }

 private:
  std::string IdentityToken() const override { return _identityToken; }
  engine::Task<Result> ConnectToAccountFramework() override;
  BackendTask<EmptyResult> LinkIdentity(bool force) override;
  bool IsLinked() const override;
  bool IsComparedWith() const override;
  void Ended(const Result& result) override;
  std::string _identityToken, displayName;
};
}
