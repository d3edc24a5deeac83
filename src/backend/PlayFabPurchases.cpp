#include "backend/PlayFabPurchases.hpp"

#include "app/NotificationManager.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabShared.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
constexpr auto kCoins = "CN";

void PlayFabPurchases::PurchaseItem(const std::string& storeId, const std::string& itemId, int64_t price,
                                    const std::string& currency, PlayFabHandler<PurchaseItemResult> handler) {
  Json request{{"ItemId", itemId}, {"Price", price}, {"VirtualCurrency", currency}};
  if (!storeId.empty()) request["StoreId"] = storeId;
  CallWhenLoggedIn("PurchaseItem", request, std::move(handler));
}
void PlayFabPurchases::StartPurchase(int quantity, const std::string& itemId, int64_t, const std::string&,
                                     PlayFabHandler<StartPurchaseResult> handler) {
  constexpr int kLine = 25;
  Json lines = Json::array();
  for (int left = quantity; left > 0; left -= kLine)
    lines.push_back({{"ItemId", itemId}, {"Quantity", std::min(left, kLine)}});
  CallWhenLoggedIn("StartPurchase",
                   Json{{"CatalogVersion", PlayFabManager::DEFAULT_CATALOG_VERSION_ID}, {"Items", lines}},
                   std::move(handler));
}
void PlayFabPurchases::PayForPurchase(const StartPurchaseResult& order, PlayFabHandler<PayForPurchaseResult> handler) {
  Json request{{"OrderId", order.OrderId}, {"Currency", kCoins}};
  for (auto& option : order.PaymentOptions)
    if (option.Currency == kCoins && !request.contains("ProviderName")) request["ProviderName"] = option.ProviderName;
  PlayFabClient::Call("PayForPurchase", request, std::move(handler));
}
void PlayFabPurchases::ConfirmPurchase(const std::string& orderId, PlayFabHandler<ConfirmPurchaseResult> handler) {
  PlayFabClient::Call("ConfirmPurchase", Json{{"OrderId", orderId}}, std::move(handler));
}
static void ModifyCurrency(const char* operation, const std::string& currency, int amount,
                           PlayFabHandler<ModifyUserVirtualCurrencyResult> handler) {
  CallWhenLoggedIn(operation, Json{{"VirtualCurrency", currency}, {"Amount", amount}}, std::move(handler));
}
void PlayFabPurchases::AddUserVirtualCurrency(const std::string& currency, int amount,
                                              PlayFabHandler<ModifyUserVirtualCurrencyResult> handler) {
  ModifyCurrency("AddUserVirtualCurrency", currency, amount, std::move(handler));
}
void PlayFabPurchases::SubtractUserVirtualCurrency(const std::string& currency, int amount,
                                                   PlayFabHandler<ModifyUserVirtualCurrencyResult> handler) {
  ModifyCurrency("SubtractUserVirtualCurrency", currency, amount, std::move(handler));
}

// The balance that comes afterwards may be late, or lost.
static void AnnounceSpent(const Currencies& spent) {
  for (auto& [code, amount] : spent)
    if (const int balance = PlayFabManager::CurrencyBalance(code); amount > 0 && amount <= balance)
      PlayFabManager::UpdateCurrency(code, balance - amount);
  NotificationManager::PostNotification({}, PlayFabManager::CurrencySpentNotification, spent);
}

void PlayFabPurchases::PurchaseItem(const std::string& storeId, int quantity, const std::string& id, int64_t price,
                                    std::function<void(bool)> handler) {
  if (quantity == 1)
    return PurchaseItem(storeId, id, price, [handler](auto&, const std::string& error) { handler(error.empty()); });
  const auto failed = [handler](const PlayFabError& error) {
    LogError("ERROR: {}", error.ErrorMessage);
    handler(false);
  };
  // The coins change hands at the confirmation, so nothing is announced before it.
  const auto confirmed = [=](const ConfirmPurchaseResult*, const PlayFabError* error) {
    if (error) return failed(*error);
    PlayFabLog("Purchase success!");
    AnnounceSpent({{kCoins, price}});
    StatisticsManager::IncrementCoinSpent(int(price));
    PlayFabManager::SyncCurrency(handler);
  };
  StartPurchase(quantity, id, price, kCoins, [=](const StartPurchaseResult* order, const PlayFabError* refused) {
    if (refused) return failed(*refused);
    PayForPurchase(*order, [=, orderId = order->OrderId](const PayForPurchaseResult*, const PlayFabError* error) {
      error ? failed(*error) : ConfirmPurchase(orderId, confirmed);
    });
  });
}

void PlayFabPurchases::PurchaseItem(const std::string& storeId, const std::string& itemId, int64_t price,
                                    Bought handler) {
  PurchaseItem(storeId, itemId, std::string(kCoins), price, std::move(handler));
}
// A pack itself is gone once it is opened: what was in it tells whether it came.
static int64_t Held(const std::string& itemId) {
  const auto* known = Store::GetItemFromDefaultCatalog(itemId);
  const auto contents = known && known->Bundle ? *known->Bundle : CatalogItem::BundleInfo();
  if (contents.BundledItems.empty() && !contents.BundledVirtualCurrencies.empty())
    return PlayFabManager::CurrencyBalance(contents.BundledVirtualCurrencies.begin()->first);
  const auto* item = Store::InventoryItemForId(contents.BundledItems.empty() ? itemId : contents.BundledItems.front());
  return item ? item->RemainingUses.value_or(1) : 0;
}
// Whoever hears of a failure may have been served all the same, and the answer was lost: the account knows.
static void LookForIt(const std::string& itemId, const std::string& failure, PlayFabPurchases::Bought handler) {
  PlayFabManager::ReloadInventory([=, before = Held(itemId)](const PlayFabInventory::Instances*, const std::string&) {
    handler({}, Held(itemId) > before ? "" : failure);
  });
}

void PlayFabPurchases::PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                                    int64_t price, Bought handler) {
  PurchaseItem(storeId, itemId, price, currency, [=](const PurchaseItemResult* result, const PlayFabError* error) {
    if (error) {
      LogInfo("{}: {}", itemId, error->ErrorMessage);
      return LookForIt(itemId, error->ErrorMessage.empty() ? "Unknown error" : error->ErrorMessage, handler);
    }
    PlayFabLog("purchased: " + itemId);
    Store::AddInventoryItems(result->Items);
    if (!result->Items.empty()) {
      Currencies spent;
      for (auto& item : result->Items) {
        if (item.UnitCurrency.empty()) continue;
        Store::PurchasedItems().push_back(item.ItemId);
        spent[item.UnitCurrency] += item.UnitPrice;
      }
      Store::MarkDirty(Store::PurchasedItems());
      if (currency == kCoins) StatisticsManager::IncrementCoinSpent(int(price));
      AnnounceSpent(spent);
    }
    PlayFabManager::SyncCurrency();
    handler(result->Items, {});
  });
}

const std::vector<std::string>& PlayFabPurchases::PurchasedItems() { return Store::PurchasedItems(); }
bool PlayFabPurchases::IsPurchased(const std::string& id) {
  const auto& bought = PurchasedItems();
  return std::find(bought.begin(), bought.end(), id) != bought.end() || Store::InventoryItemForId(id);
}
void PlayFabPurchases::DumpPurchases() {
  std::string text = "Purchases:\n";
  for (auto& id : PurchasedItems()) text += "\t" + id + "\n";
  if (PurchasedItems().empty()) text += "\tNone";
  LogWarning("{}", text);
}
}
