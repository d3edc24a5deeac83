#include "app/records/PlayFab.hpp"

#include "app/records/OnClientLoginResult.hpp"
#include "app/records/PlayfabStore.hpp"
#include "app/records/TitleData.hpp"

namespace cribbage {
void PlayFabError::Fields(Archive& a) { a("errorCode", Error), a("errorMessage", ErrorMessage), a("error", ErrorName); }
void ExecuteCloudScriptRequest::Fields(Archive& a) {
  a("FunctionName", FunctionName), a("FunctionParameter", FunctionParameter);
  a("GeneratePlayStreamEvent", GeneratePlayStreamEvent), a("RequestId", RequestId);
}
void ScriptExecutionError::Fields(Archive& a) { a("Error", Error), a("Message", Message), a("StackTrace", StackTrace); }
void ExecuteCloudScriptResult::Fields(Archive& a) {
  a("FunctionResult", FunctionResult), a("Logs", Logs), a("Error", Error);
}
void UserDataRecord::Fields(Archive& a) {
  a("Value", Value), a("LastUpdated", LastUpdated), a("Permission", Permission);
}
void PlayerProfileModel::Fields(Archive& a) {
  a("PlayerId", PlayerId), a("DisplayName", DisplayName), a("Created", Created);
}
void UserAccountInfo::Fields(Archive& a) {
  a("PlayFabId", PlayFabId), a("Created", Created), a("FacebookInfo", FacebookInfo);
  a("AppleAccountInfo", AppleAccountInfo), a("CustomIdInfo", CustomIdInfo);
}
void GetPlayerCombinedInfoRequestParams::Fields(Archive& a) {
  a("GetUserData", GetUserData), a("GetTitleData", GetTitleData), a("GetUserAccountInfo", GetUserAccountInfo);
  a("GetPlayerProfile", GetPlayerProfile), a("GetUserVirtualCurrency", GetUserVirtualCurrency);
  a("GetUserInventory", GetUserInventory), a("GetUserReadOnlyData", GetUserReadOnlyData);
  a("GetPlayerStatistics", GetPlayerStatistics);
}
void GetPlayerCombinedInfoResultPayload::Fields(Archive& a) {
  a("AccountInfo", AccountInfo), a("PlayerProfile", PlayerProfile), a("TitleData", TitleData);
  a("UserData", UserData), a("UserVirtualCurrency", UserVirtualCurrency), a("UserInventory", UserInventory);
  a("PlayerStatistics", PlayerStatistics);
}
void GetPlayerCombinedInfoResult::Fields(Archive& a) {
  a("PlayFabId", PlayFabId), a("InfoResultPayload", InfoResultPayload);
}
void LoginResult::Fields(Archive& a) {
  GetPlayerCombinedInfoResult::Fields(a);
  a("NewlyCreated", NewlyCreated), a("SessionTicket", SessionTicket);
}
void GetAccountInfoResult::Fields(Archive& a) { a("AccountInfo", AccountInfo); }
void StatisticUpdate::Fields(Archive& a) { a("StatisticName", StatisticName), a("Value", Value); }
void GetPlayerStatisticsResult::Fields(Archive& a) { a("Statistics", Statistics); }
void GetUserDataResult::Fields(Archive& a) { a("Data", Data); }
void UpdateUserTitleDisplayNameResult::Fields(Archive& a) { a("DisplayName", DisplayName); }
void GetPlayerTagsResult::Fields(Archive& a) { a("Tags", Tags); }
void GetSegmentResult::Fields(Archive& a) { a("Name", Name); }
void GetPlayerSegmentsResult::Fields(Archive& a) { a("Segments", Segments); }
void WriteClientPlayerEventRequest::Fields(Archive& a) { a("EventName", EventName), a("Body", Body); }
void GetCatalogItemsResult::Fields(Archive& a) { a("Catalog", Catalog); }
void GetUserInventoryResult::Fields(Archive& a) { a("Inventory", Inventory), a("VirtualCurrency", VirtualCurrency); }
void ConsumeItemResult::Fields(Archive& a) { a("ItemInstanceId", ItemInstanceId), a("RemainingUses", RemainingUses); }
void PurchaseItemResult::Fields(Archive& a) { a("Items", Items); }
void StartPurchaseResult::PaymentOption::Fields(Archive& a) {
  a("Currency", Currency), a("ProviderName", ProviderName);
}
void StartPurchaseResult::Fields(Archive& a) { a("OrderId", OrderId), a("PaymentOptions", PaymentOptions); }
void PayForPurchaseResult::Fields(Archive& a) { a("OrderId", OrderId), a("Status", Status); }
void ConfirmPurchaseResult::Fields(Archive& a) { a("OrderId", OrderId), a("Items", Items); }
void ModifyUserVirtualCurrencyResult::Fields(Archive& a) {
  a("VirtualCurrency", VirtualCurrency), a("Balance", Balance), a("BalanceChange", BalanceChange);
}
void GetContentDownloadUrlResult::Fields(Archive& a) { a("URL", URL); }

void CatalogItem::BundleInfo::Fields(Archive& a) {
  a("BundledItems", BundledItems), a("BundledVirtualCurrencies", BundledVirtualCurrencies);
}
void CatalogItem::Fields(Archive& a) {
  a("ItemId", ItemId), a("DisplayName", DisplayName), a("VirtualCurrencyPrices", VirtualCurrencyPrices);
  a("Tags", Tags), a("ItemClass", ItemClass), a("CatalogVersion", CatalogVersion), a("Description", Description);
  a("CustomData", CustomData), a("Bundle", Bundle);
}
void ItemInstance::Fields(Archive& a) {
  a("ItemId", ItemId), a("ItemInstanceId", ItemInstanceId), a("ItemClass", ItemClass);
  a("CatalogVersion", CatalogVersion), a("RemainingUses", RemainingUses), a("UnitCurrency", UnitCurrency);
  a("UnitPrice", UnitPrice), a("CustomData", CustomData), a("PurchaseDate", PurchaseDate);
  a("Expiration", Expiration);
}
void StoreItem::Fields(Archive& a) {
  a("ItemId", ItemId), a("VirtualCurrencyPrices", VirtualCurrencyPrices), a("CustomData", CustomData);
}
void GetStoreItemsResult::Fields(Archive& a) {
  a("StoreId", StoreId), a("CatalogVersion", CatalogVersion), a("Store", Store), a("MarketingData", MarketingData);
}
void OnClientLoginResult::Fields(Archive& a) {
  a("Statistics", Statistics), a("UserData", UserData), a.Each("UserInventory", UserInventory);
  a.Each("OffersCatalog", OffersCatalog), a("UserVirtualCurrency", UserVirtualCurrency);
}
void Sessions::Fields(Archive& a) {
  a("sessionCount", count), a("firstSession", firstSession), a("lastSession", lastSession);
}
void OnSyncClientResult::Fields(Archive& a) {
  a("Statistics", Statistics), a("settings", settings), a("sessions", sessions);
}
}
