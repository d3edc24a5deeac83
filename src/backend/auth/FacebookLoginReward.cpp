#include "backend/auth/FacebookLoginReward.hpp"

#include "backend/PlayFabManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
FacebookLoginReward::FacebookLoginReward()
    : _rewardID(VariableManager::GetVariable(ABTestPredefinedVariable::FacebookLoginRewardId, std::string())) {
  _coinsRewardAmount = std::atoi(_rewardID.substr(_rewardID.rfind('.') + 1).c_str());
}

struct FacebookRewardReply {
  std::vector<ItemInstance> ItemGrantResults;
  std::string error;
  void Fields(Archive& a) { a("ItemGrantResults", ItemGrantResults), a("error", error); }
};
void FacebookLoginReward::TryGetRewardAfterFacebookLogin(std::function<void(bool)> callback) const {
  if (!ShowFacebookLoginReward()) return callback(false);
  PlayFabManager::GetFacebookLoginReward(
      _rewardID, [callback, coins = _coinsRewardAmount](const ExecuteCloudScriptResult* result, const PlayFabError*) {
        FacebookRewardReply reply;
        if (result && !result->Error) FromJson(result->FunctionResult, reply);
        const bool isGranted = reply.error.empty() && !reply.ItemGrantResults.empty();
        if (isGranted) PlayFabManager::SingleModifierCurrency("CN", coins);
        callback(!isGranted);
      });
}
}
