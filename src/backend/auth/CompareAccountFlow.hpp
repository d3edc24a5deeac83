#pragma once
#include "backend/auth/Commands.hpp"

namespace cribbage {
struct ChoosenResultData {
  bool choosenCurrent = false;  // the account that the device is logged in to
  std::string error;
  std::vector<std::string> currentAccount, loadedAccount;  // for the event log
  std::string loadedId;                                    // the other one
  void Fields(Archive& a);
};

// What counts when a player has two accounts.
struct AccountWorth {
  int64_t coins = 0;
  int league = 0, level = 1;
};

// Looks at the account that an identity belongs to, and keeps the better one without asking.
class CompareAccountFlow {
 public:
  virtual ~CompareAccountFlow() = default;
  engine::Task<ChoosenResultData> ChoosePlayer(std::string identityToken);
  static bool IsCurrentBetter(const AccountWorth& current, const AccountWorth& loaded);
  static int CoinsMargin();
  static int DiffLevelMargin();

 protected:
  virtual BackendTask<LoginResult> CommandCall(const std::string& identityToken) = 0;
  const InfoRequest _infoRequestParams{
      .GetUserData = true, .GetUserVirtualCurrency = true, .GetPlayerStatistics = true};
};
class CompareFacebookAccountFlow : public CompareAccountFlow {
  BackendTask<LoginResult> CommandCall(const std::string& accessToken) override {
    return LoginWithFaceBookIDCommand::Login(accessToken, _infoRequestParams);
  }
};
class CompareAppleAccountFlow : public CompareAccountFlow {
  BackendTask<LoginResult> CommandCall(const std::string& identityToken) override {
    return LoginWithAppleCommand::Login(identityToken, _infoRequestParams);
  }
};
}
