#pragma once
#include <string_view>

#include "app/NotificationManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
// The player's coins.
// FIXME: every start brings the same few, until the store is built.
class CurrencyManager : public ReadyService {
 public:
  static constexpr NotificationName BalanceUpdated{"cmBalanceUpdated"};
  static int64_t CurrentBalance() { return balance; }
  static void Spend(int64_t coins) {
    balance -= coins;
    NotificationManager::PostNotification(BalanceUpdated);
  }
  static int64_t GetAdditionalCoinsRequired(const CatalogItem* item, int64_t quantity) {
    const int64_t price = PurchaseManager::CostForQuantity(item, quantity);
    return std::clamp<int64_t>(price - CurrentBalance(), 0, std::max<int64_t>(0, price));
  }
  static bool HasSufficientFunds(const CatalogItem* item, int64_t quantity) {
    return item && CurrentBalance() >= PurchaseManager::CostForQuantity(item, quantity);
  }

 private:
  static inline int64_t balance = 150;
};
}
