#include "store/CurrencyManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerData.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/Setting.hpp"
#include "backend/PlayFabManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
constexpr Setting<bool> kHasSpentCoins{"cm:hasSpentCoins", kOfPlayer};
namespace {
struct CoinModifier {
  int coins = 0;
};
}
static void ShowBalance() { NotificationManager::PostNotification(CurrencyManager::BalanceUpdatedNotification); }

engine::Task<> CurrencyManager::Initialize() {
  NotificationManager::AddObserver(this, PlayFabManager::CurrencyUpdatedNotification, ShowBalance);
  On(this, PurchaseCompleted, [](const CatalogItem& item) {
    if (item.VirtualCurrencyPrices.contains("CN") && !HasSpentCoins()) SetHasSpentCoins(true);
  });
  return engine::Finished();
}
int64_t CurrencyManager::CurrentBalance() {
  return std::max<int64_t>(0, PlayFabManager::CoinBalance() + int64_t{PlayerData::Of<CoinModifier>().coins});
}
void CurrencyManager::ChangeTempModifier(int changing) {
  PlayerData::Of<CoinModifier>().coins = changing;
  ShowBalance();
}
bool CurrencyManager::HasSufficientFunds(const CatalogItem* item, int64_t quantity) {
  const int64_t price = PurchaseManager::CostForQuantity(item, quantity);
  return price >= 0 && PlayFabManager::CoinBalance() >= price;
}
int64_t CurrencyManager::GetAdditionalCoinsRequired(const CatalogItem* item, int64_t quantity) {
  const int64_t price = std::max<int64_t>(0, PurchaseManager::CostForQuantity(item, quantity));
  return std::clamp<int64_t>(price - CurrentBalance(), 0, price);
}
bool CurrencyManager::HasSpentCoins() { return kHasSpentCoins.Get(); }
void CurrencyManager::SetHasSpentCoins(bool value) { kHasSpentCoins.Set(value); }
}
