#pragma once
#include "app/records/PlayFab.hpp"

namespace cribbage {
// Buys with the game's own currencies; the back end takes the price.
struct PlayFabPurchases {
  // What was granted, or an error.
  using Bought = std::function<void(const std::vector<ItemInstance>& items, const std::string& error)>;
  static void PurchaseItem(const std::string& storeId, int quantity, const std::string& id, int64_t price,
                           std::function<void(bool)> handler);
  static void PurchaseItem(const std::string& storeId, const std::string& itemId, int64_t price, Bought handler);
  static void PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                           int64_t price, Bought handler);
  static void PurchaseItem(const std::string& storeId, const std::string& itemId, int64_t price,
                           const std::string& currency, PlayFabHandler<PurchaseItemResult> handler);
  static void StartPurchase(int quantity, const std::string& itemId, int64_t price, const std::string& currency,
                            PlayFabHandler<StartPurchaseResult> handler);
  static void PayForPurchase(const StartPurchaseResult& startPurchaseResult,
                             PlayFabHandler<PayForPurchaseResult> handler);
  static void ConfirmPurchase(const std::string& orderId, PlayFabHandler<ConfirmPurchaseResult> handler);
  static void AddUserVirtualCurrency(const std::string& currency, int amount,
                                     PlayFabHandler<ModifyUserVirtualCurrencyResult> handler);
  static void SubtractUserVirtualCurrency(const std::string& currency, int amount,
                                          PlayFabHandler<ModifyUserVirtualCurrencyResult> handler);
  static bool IsPurchased(const std::string& id);
  static const std::vector<std::string>& PurchasedItems();
  static void DumpPurchases();
};
}
