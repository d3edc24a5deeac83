#pragma once
#include <functional>

#include "app/records/CatalogItem.hpp"
#include "app/records/ItemInstance.hpp"
#include "services/backend/code.hpp"

// What the back end's service answers, under its own names.
namespace cribbage {
using PlayFabErrorCode = services::BackendCode;
struct PlayFabError {
  PlayFabErrorCode Error = PlayFabErrorCode::None;
  std::string ErrorMessage;
  std::string ErrorName;  // also of a code that has no name here
  std::string GenerateErrorReport() const { return ErrorName.empty() ? ErrorMessage : ErrorName + ": " + ErrorMessage; }
  void Fields(Archive& a);
};
// A result or an error; the other one is null. Neither outlives the call.
template <class T>
using PlayFabHandler = std::function<void(const T* result, const PlayFabError* error)>;

struct ExecuteCloudScriptRequest {
  std::string FunctionName;
  Json FunctionParameter;
  std::optional<bool> GeneratePlayStreamEvent;
  std::string RequestId;  // of one that is sent again: the service knows it
  void Fields(Archive& a);
};
struct ScriptExecutionError {
  std::string Error, Message, StackTrace;
  void Fields(Archive& a);
};
struct ExecuteCloudScriptResult {
  Json FunctionResult, Logs;
  std::optional<ScriptExecutionError> Error;
  void Fields(Archive& a);
};

struct UserDataRecord {
  std::string Value;
  std::optional<Utc> LastUpdated;
  std::string Permission;
  void Fields(Archive& a);
};
using UserData = std::map<std::string, UserDataRecord>;
using Statistics = std::map<std::string, int>;

struct PlayerProfileModel {
  std::string PlayerId, DisplayName;
  std::optional<Utc> Created;
  void Fields(Archive& a);
};
struct UserAccountInfo {
  std::string PlayFabId;
  std::optional<Utc> Created;
  Json FacebookInfo, AppleAccountInfo, CustomIdInfo;  // null: not linked
  void Fields(Archive& a);
};

struct GetPlayerCombinedInfoRequestParams {
  bool GetUserData = false, GetTitleData = false, GetUserAccountInfo = false, GetPlayerProfile = false,
       GetUserVirtualCurrency = false, GetUserInventory = false, GetUserReadOnlyData = false,
       GetPlayerStatistics = false;
  void Fields(Archive& a);
};
struct GetPlayerCombinedInfoResultPayload {
  UserAccountInfo AccountInfo;
  std::optional<PlayerProfileModel> PlayerProfile;
  Json TitleData;  // texts that hold JSON, by their keys
  cribbage::UserData UserData;
  Currencies UserVirtualCurrency;
  std::vector<ItemInstance> UserInventory;
  Statistics PlayerStatistics;
  void Fields(Archive& a);
};
struct GetPlayerCombinedInfoResult {
  std::string PlayFabId;
  GetPlayerCombinedInfoResultPayload InfoResultPayload;
  void Fields(Archive& a);
};
struct LoginResult : GetPlayerCombinedInfoResult {
  bool NewlyCreated = false;
  std::string SessionTicket;
  void Fields(Archive& a);
};
struct EmptyResult {
  void Fields(Archive&) {}
};
struct GetAccountInfoResult {
  UserAccountInfo AccountInfo;
  void Fields(Archive& a);
};

struct StatisticUpdate {
  std::string StatisticName;
  int Value = 0;
  void Fields(Archive& a);
};
struct GetPlayerStatisticsResult {
  std::vector<StatisticUpdate> Statistics;
  void Fields(Archive& a);
};
struct GetUserDataResult {
  UserData Data;
  void Fields(Archive& a);
};
struct UpdateUserTitleDisplayNameResult {
  std::string DisplayName;
  void Fields(Archive& a);
};
struct GetPlayerTagsResult {
  std::vector<std::string> Tags;
  void Fields(Archive& a);
};
struct GetSegmentResult {
  std::string Name;
  void Fields(Archive& a);
};
struct GetPlayerSegmentsResult {
  std::vector<GetSegmentResult> Segments;
  void Fields(Archive& a);
};
struct WriteClientPlayerEventRequest {
  std::string EventName;
  Json Body;
  void Fields(Archive& a);
};

struct GetCatalogItemsResult {
  std::vector<CatalogItem> Catalog;
  void Fields(Archive& a);
};
struct GetUserInventoryResult {
  std::vector<ItemInstance> Inventory;
  Currencies VirtualCurrency;
  void Fields(Archive& a);
};
struct ConsumeItemResult {
  std::string ItemInstanceId;
  int RemainingUses = 0;
  void Fields(Archive& a);
};
struct PurchaseItemResult {
  std::vector<ItemInstance> Items;
  void Fields(Archive& a);
};
struct StartPurchaseResult {
  struct PaymentOption {
    std::string Currency, ProviderName;
    void Fields(Archive& a);
  };
  std::string OrderId;
  std::vector<PaymentOption> PaymentOptions;
  void Fields(Archive& a);
};
struct PayForPurchaseResult {
  std::string OrderId, Status;
  void Fields(Archive& a);
};
struct ConfirmPurchaseResult {
  std::string OrderId;
  std::vector<ItemInstance> Items;
  void Fields(Archive& a);
};
struct ModifyUserVirtualCurrencyResult {
  std::string VirtualCurrency;
  int64_t Balance = 0, BalanceChange = 0;
  void Fields(Archive& a);
};
struct GetContentDownloadUrlResult {
  std::string URL;
  void Fields(Archive& a);
};
}
