#include "backend/PlayFabOffers.hpp"

#include "app/NotificationManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabShared.hpp"
#include "backend/SureCall.hpp"
#include "services/backend/backend.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
using ScriptResult = ExecuteCloudScriptResult;
static const auto& ServiceLog() { return ServiceLogCommand::Instance(); }

void PlayFabOffers::ConsumeOffer(const ItemInstance& offer) {
  LogInfo("ConsumeOffer: {}", offer.ItemInstanceId);
  SureCall::Send({.script = "onConsumeOffer",
                  .arguments = {{"ItemInstanceId", offer.ItemInstanceId}},
                  .wish = "offer " + offer.ItemInstanceId,
                  .note = ToJson(offer)});
}
static const bool hearsOfOffers = SureCall::Hear("onConsumeOffer", [](const SureAnswer& answer) {
  if (answer.refusal) return LogError("ConsumeOffer failed: {}", answer.refusal->GenerateErrorReport());
  const auto& error = answer.result.is_object() ? answer.result.value("error", Json()) : Json();
  if (error.is_string()) return LogError("ConsumeOffer failed: {}", error.get<std::string>());
  ItemInstance offer;
  FromJson(answer.note, offer);
  NotificationManager::PostNotification({}, PlayFabManager::OfferConsumedNotification, offer);
});

static void ConsumeUses(const ItemInstance& offer, int uses, const char* what) {
  PlayFabManager::ConsumeInventoryItem(
      uses, offer.ItemInstanceId, [offer, what](const ConsumeItemResult* result, const PlayFabError* error) {
        if (error) return LogError("{} {} failed: {}", what, offer.ItemId, error->ErrorMessage);
        if (result->RemainingUses != 0) return;
        std::erase_if(Store::offers(), [&](auto& item) { return item.ItemInstanceId == offer.ItemInstanceId; });
        Store::MarkDirty(Store::offers());
      });
}
void PlayFabOffers::DismissOffer(const ItemInstance& offer) { ConsumeUses(offer, 1, "DismissOffer"); }
void PlayFabOffers::RemoveOffer(const ItemInstance& offer) {
  ConsumeUses(offer, offer.RemainingUses.value_or(1), "RemoveOffer");
}

void PlayFabOffers::GrantOffer(const std::string& offerId,
                               std::function<void(const Instances&, const std::string&)> handler) {
  const auto failed = [handler](const std::string& error) {
    LogError("{}", error);
    handler({}, error);
  };
  PlayFabManager::ExecuteCloudScript("onGrantDebugOffer", {{"offerId", offerId}}, [=](const ScriptResult& result) {
    if (result.Error) return failed(result.Error->Error);
    const Json& reply = result.FunctionResult;
    if (reply.contains("error") && reply["error"].is_string()) return failed(reply["error"]);
    std::vector<std::string> granted;
    for (auto& grant : reply.value("ItemGrantResults", Json::array()))
      if (grant.value("Result", false)) granted.push_back(grant.value("ItemInstanceId", std::string()));
    if (granted.empty()) return handler({}, "No items granted");
    PlayFabManager::ReloadInventory([=](const Instances* items, const std::string& error) {
      if (!items) return handler({}, error);
      Instances found;
      for (auto& id : granted) {
        const auto item = std::find_if(items->begin(), items->end(), [&](auto& i) { return i.ItemInstanceId == id; });
        found.push_back(item == items->end() ? ItemInstance() : *item);
      }
      handler(found, {});
    });
  });
}
WaitForResult<PlayFabOffers::Instances, std::string> PlayFabOffers::GrantOffer(const std::string& offerId) {
  WaitForResult<Instances, std::string> wait;
  GrantOffer(offerId, [wait](const Instances& items, const std::string& error) {
    error.empty() ? wait.Complete(items) : wait.Complete(error);
  });
  return wait;
}

void PlayFabOffers::AddGrandOffer(const std::string& commandName, const std::string& offerID, EnumGrandOfferType type,
                                  ScriptHandler callback) {
  PlayFabManager::ExecuteCloudScript(commandName, {{"offerId", offerID}, {"offerType", Name(type)}},
                                     std::move(callback));
}
void PlayFabOffers::SetOfferConfigIdCommand(const std::string& offersConfigId, std::function<void()> callback) {
  PlayFabManager::ExecuteCloudScript("setOffersConfigId", {{"offersConfigId", offersConfigId}},
                                     [callback](const ScriptResult& result) {
                                       if (result.Error)
                                         ServiceLog().AddLog("SetOfferConfigIdCommand Error " + result.Error->Message);
                                       else if (callback)
                                         callback();
                                     });
}

void OfferRequestData::Fields(Archive& a) {
  a("revampedInstanceCustomData", revampedInstanceCustomData), a("offerId", offerId), a("id", id);
  a("isSpecific", isSpecific), a("failures", failures);
}
// Where nothing is sold for money, such an offer is none.
bool PlayFabOffers::CanBeHad(const ItemInstance& offer) {
  if (services::HasStoresAndNetworks()) return true;
  const auto* item = PlayFabManager::CatalogItemForOffer(offer);
  const auto data = item ? ParseJson(item->CustomData) : std::nullopt;
  const auto* sold = data && data->is_object()
                         ? PlayFabDataStore::GetItemFromDefaultCatalog(data->value("purchaseItem", std::string()))
                         : nullptr;
  return !sold || !sold->IsForRealMoney();
}
// They are in the inventory, which is only read anew with the next change.
static void TakeNewOffers(const Json& container) {
  PlayFabOffers::Instances granted;
  if (container.is_object()) FromJson(container.value("NewOffers", Json::array()), granted);
  std::erase_if(granted, [](auto& offer) {
    const auto& known = Store::offers();
    return !PlayFabOffers::CanBeHad(offer) ||
           std::any_of(known.begin(), known.end(), [&](auto& o) { return o.ItemInstanceId == offer.ItemInstanceId; });
  });
  if (granted.empty()) return;
  auto all = Store::inventory();
  all.insert(all.end(), granted.begin(), granted.end());
  Store::SetInventory(std::move(all));
  Store::offers().insert(Store::offers().end(), granted.begin(), granted.end());
  Store::MarkDirty(Store::offers());
}
// Sent again under its own number, a request that was granted once brings the same offer.
static void RequestOffer(const char* script, Json parameters, const std::string& command,
                         const OfferRequestData& request, PlayFabOffers::OfferAnswer callback) {
  PlayFabManager::ExecuteCloudScript(
      {.FunctionName = script, .FunctionParameter = std::move(parameters), .RequestId = request.id},
      [=](const ScriptResult& result) {
        const auto error = result.Error ? result.Error->Error : result.FunctionResult.is_null() ? "no result" : "";
        ServiceLog().AddLog(command + (error.empty() ? " " + result.FunctionResult.dump()
                                                     : " Error " + (result.Error ? result.Error->Message : error)));
        TakeNewOffers(result.FunctionResult);
        callback(request, result.FunctionResult, error);
      });
}
void PlayFabOffers::GrantGenericOfferCommand(const OfferRequestData& request, OfferAnswer callback) {
  RequestOffer("grantGenericOffer", {{"instanceMetadata", request.revampedInstanceCustomData.ToJson()}},
               "GrantGenericOfferCommand", request, std::move(callback));
}
void PlayFabOffers::GrantSpecificOfferCommand(const OfferRequestData& request, OfferAnswer callback) {
  RequestOffer("grantSpecificOffer",
               {{"instanceMetadata", request.revampedInstanceCustomData.ToJson()}, {"offerId", request.offerId}},
               "GrantSpecialOfferCommand", request, std::move(callback));
}
void PlayFabOffers::ManageOfferQueue(std::function<void(const Json&)> callback) {
  PlayFabManager::ExecuteCloudScript("onManageOfferQueue", nullptr, [callback](const ScriptResult& result) {
    if (result.Error) return PlayFabLog("onManageOfferQueue Error " + result.Error->Message);
    if (result.FunctionResult.is_null()) return;
    PlayFabLog("onManageOfferQueue " + result.FunctionResult.dump());
    TakeNewOffers(result.FunctionResult);
    if (callback) callback(result.FunctionResult);
  });
}
}
