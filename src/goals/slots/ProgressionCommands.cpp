#include "goals/slots/ProgressionCommands.hpp"

#include "ads/AdManager.hpp"
#include "app/logs/EventLogs.hpp"
#include "backend/CoinPurchase.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/SureCall.hpp"
#include "goals/OneUsePurchase.hpp"
#include "store/PurchaseManager.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
namespace {
struct OfflineTriggersGlossary {
  static constexpr auto COLLECT_REWARD = "Collect Goal Reward", SKIP_GOAL = "Skip Goal", REFRES_GOAL = "Refresh Goal",
                        COLLECT_PROGRESSION = "Collect progression";
};
using Triggers = OfflineTriggersGlossary;
constexpr auto kNoRequest = "!PlayFabManager.IsSafeToMakeRequest";

bool IsOffline(const char* source, const char* error) {
  if (PlayFabManager::IsLoggedIn()) return false;
  ErrorCanvas::ShowOfflineConnection(source, error);
  return true;
}
void TellRequestError(const char* command, const std::string& error, const char* source) {
  ProgressionSystemLog::RequestError(command, error);
  ErrorCanvas::ShowOfflineConnection(source, "Request");
}

void BuyAndUse(const std::string& itemId, const char* command, const char* source, std::function<bool()> work) {
  const auto overlay = ActivityOverlay::Show();
  PurchaseManager::GetCatalogItem(itemId, [=](const CatalogItem* item) {
    if (!item) {
      if (overlay) overlay->Dismiss();
      return void(InfoDialog::ShowFeatureOffline(source, kNoRequest));
    }
    OneUsePurchase{.itemId = itemId,
                   .source = "Progression",
                   .trigger = "RefreshGoal",
                   .work = work,
                   .handler =
                       [=](const std::string& error) {
                         if (overlay) overlay->Dismiss();
                         if (!error.empty()) TellRequestError(command, error, source);
                       }}
        .Start();
  });
}
}

void GoalCollectResponseData::Fields(Archive& a) { a("grantedItemId", grantedItemId), a("starsCoins", starsCoins); }
void ProgressionTutorialResponseData::Fields(Archive& a) { a("starsCoins", starsCoins); }

void CollectGoalProgressionRewardCommand::CollectGoalReward(
    int index, const GoalProgressionData& slot, const std::string& version,
    std::function<void(const GoalCollectResponseData*)> callback) {
  if (IsOffline(Triggers::COLLECT_REWARD, "NotLoggedIn")) return;
  const auto overlay = ActivityOverlay::Show();
  const SureCall call{.script = REQUEST_COMMAND,
                      .arguments = {{"goalId", Name(slot.type)}, {"psVersion", version}},
                      .wish = fmt::format("{} {}", REQUEST_COMMAND, index),
                      .note = {{"index", index}, {"goal", slot.ID}}};
  SureCall::Try(call, [=](const SureAnswer* answer) {
    if (overlay) overlay->Dismiss();
    if (answer && !answer->refusal) {
      GoalCollectResponseData collected;
      if (FromJson(answer->result, collected).empty()) return callback(&collected);
      ProgressionSystemLog::RequestError(REQUEST_COMMAND, "Unknown result format " + answer->result.dump());
      return callback(nullptr);
    }
    TellRequestError(REQUEST_COMMAND, answer ? answer->refusal->ErrorMessage : "no answer yet",
                     Triggers::COLLECT_REWARD);
    callback(nullptr);
  });
}

void CollectProgressionMedalCommand::CollectProgressionMedal(const ProgressionData& data) {
  if (IsOffline(Triggers::COLLECT_PROGRESSION, "NotLoggedIn")) return;
  const auto* definition = ProgressionDefinitionOf(data.version);
  PurchaseManager::GetCatalogItem(definition ? definition->store : "", [](const CatalogItem* item) {
    const auto price = item ? item->VirtualCurrencyPrices.find("ST") : Currencies::const_iterator();
    if (!item || price == item->VirtualCurrencyPrices.end())
      return void(InfoDialog::ShowFeatureOffline("CollectProgressionMedal", kNoRequest));
    CoinPurchase{.itemId = item->ItemId, .price = price->second, .currency = "ST"}.Buy(
        [](const std::vector<ItemInstance>&, const PlayFabError* error) {
          if (error)
            TellRequestError("CollectProgressionMedalCommand", error->ErrorMessage, Triggers::COLLECT_PROGRESSION);
        });
  });
}

void ProgressionTutorialCommand::StartFTUEOfProgression(const std::string& progressionVersion,
                                                        std::function<void(int)> callback) {
  PlayFabManager::ProgressionTutorial(
      REQUEST_COMMAND, progressionVersion,
      [callback](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        ProgressionTutorialResponseData started;
        if (error || result->Error)
          ProgressionSystemLog::RequestError(REQUEST_COMMAND, error ? error->ErrorMessage : result->Error->Message);
        else if (!FromJson(result->FunctionResult, started).empty())
          ProgressionSystemLog::LogError("Unknown result format " + result->FunctionResult.dump());
        callback(started.starsCoins);
      });
}

void RefreshGoalProgressionByAdCommand::Refresh(SlotTask callback) {
  AdManager::ShowIncentivizedAd(RewardedAdLocation::OFFER_RECHARGE, [callback](bool watched, int) {
    if (watched) callback();
  });
}
void RefreshGoalProgressionByCoinsCommand::Refresh(EnumGoalType goalType, std::function<bool()> callback) {
  if (!IsOffline(Triggers::REFRES_GOAL, "RefreshGoalOffline"))
    BuyAndUse(DefinitionOf(goalType).spender, "RefreshGoalProgressionByCoinsCommand", Triggers::REFRES_GOAL, callback);
}
void SkipGoalProgressionCommand::Skip(EnumGoalType goalType, std::function<bool()> callback) {
  if (!IsOffline(Triggers::SKIP_GOAL, "SkipGoalOffline"))
    BuyAndUse(DefinitionOf(goalType).skip, "SkipGoalProgressionCommand", Triggers::SKIP_GOAL, callback);
}

void ProgressionSystemLog::LogError(const std::string& text) {
  LogUtils::Log(text, "red");
  base::LogError("{}", text);
}
}
