#include "backend/PlayFabCurrencies.hpp"

#include "app/NotificationManager.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabShared.hpp"

namespace cribbage {
static auto& Balances() { return PlayFabDataStore::currencies(); }

int PlayFabCurrencies::CurrencyBalance(const std::string& code) {
  const auto found = Balances().find(code);
  return found == Balances().end() ? 0 : found->second;
}
int PlayFabCurrencies::GetAdditionalCoinsRequired(const StoreItem& item) {
  return std::max(0, int(item.VirtualCurrencyPrices.at("CN")) - CoinBalance());
}
void PlayFabCurrencies::UpdateCurrencies(const Currencies& balances) {
  for (auto& [code, balance] : balances) Balances()[code] = int(balance);
  PlayFabDataStore::MarkDirty(Balances());  // an offline start shows what he had last
  NotificationManager::PostNotification(PlayFabManager::CurrencyUpdatedNotification);
}
void PlayFabCurrencies::UpdateCurrency(const std::string& code, int64_t value) {
  auto all = CaptureCurrency();
  all[code] = value;
  UpdateCurrencies(all);
}
void PlayFabCurrencies::ModifierCurrency(const Currencies& changes) {
  Currencies changed;
  for (auto& [code, delta] : changes)
    if (const int64_t balance = Balances().at(code) + delta; balance >= 0) changed[code] = balance;
  UpdateCurrencies(changed);
}
Currencies PlayFabCurrencies::CaptureCurrency() { return {Balances().begin(), Balances().end()}; }

void PlayFabCurrencies::GetUserVirtualCurrencies(PlayFabHandler<GetPlayerCombinedInfoResult> handler) {
  PlayFabManager::GetUserCombinedInfo({.GetUserVirtualCurrency = true}, std::move(handler));
}
void PlayFabCurrencies::SyncCurrency(std::function<void(bool)> handler) {
  PlayFabLog("SyncCurrency");
  GetUserVirtualCurrencies([handler](const GetPlayerCombinedInfoResult* result, const PlayFabError* error) {
    if (error)
      LogError("ERROR: {}", error->ErrorMessage);
    else
      UpdateCurrencies(result->InfoResultPayload.UserVirtualCurrency);
    if (handler) handler(true);
  });
}
void PlayFabCurrencies::ReconcileCurrencyChanges(const Currencies& targets) {
  using Result = ModifyUserVirtualCurrencyResult;
  for (auto& [code, wanted] : targets) {
    const auto own = Balances().find(code);
    if (own == Balances().end() || own->second >= wanted) continue;
    PlayFabClient::Call<Result>("AddUserVirtualCurrency",
                                Json{{"VirtualCurrency", code}, {"Amount", wanted - own->second}},
                                [code](const Result* result, const PlayFabError* error) {
                                  if (error)
                                    LogError("Unable to adjust player currency in NoAccountFound scenario");
                                  else
                                    UpdateCurrency(code, result->Balance);
                                });
  }
}
}
