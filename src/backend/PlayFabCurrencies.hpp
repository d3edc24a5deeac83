#pragma once
#include "app/records/PlayFab.hpp"
#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// Balances as the back end last told them. What changes them here is sent by whoever changes them.
struct PlayFabCurrencies {
  static int CoinBalance() { return CurrencyBalance("CN"); }
  static int CurrencyBalance(const std::string& code);
  static int GetAdditionalCoinsRequired(const StoreItem& item);
  static void UpdateCurrencies(const Currencies& balances);
  static void UpdateCurrency(const std::string& code, int64_t value);
  static void SingleModifierCurrency(const std::string& code, int delta) { ModifierCurrency({{code, delta}}); }
  static void ModifierCurrency(const Currencies& changes);
  static Currencies CaptureCurrency();
  static void SyncCurrency(std::function<void(bool)> handler = {});
  static void GetUserVirtualCurrencies(PlayFabHandler<GetPlayerCombinedInfoResult> handler);
  static void ReconcileCurrencyChanges(const Currencies& targets);
};
}
