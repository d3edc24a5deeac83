#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/CatalogItem.hpp"

namespace cribbage {
// The player's coins as they are shown.
class CurrencyManager : public IInitializableService {
 public:
  static constexpr NotificationName BalanceUpdatedNotification{"cmBalanceUpdated"};
  engine::Task<> Initialize() override;
  static int64_t CurrentBalance();
  static void ChangeTempModifier(int changing);  // holds coins back from the display
  // By what the player really has, without the modifier.
  static bool HasSufficientFunds(const CatalogItem* item, int64_t quantity);
  static int64_t GetAdditionalCoinsRequired(const CatalogItem* item, int64_t quantity);
  static bool HasSpentCoins();
  static void SetHasSpentCoins(bool value);
};
}
