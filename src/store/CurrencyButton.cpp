#include "store/CurrencyButton.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "store/CurrencyManager.hpp"

namespace cribbage {
REGISTER(CurrencyButton)
REGISTER(CoinImagePosition)

void CurrencyButton::FirstFrame() {
  ShowBalance();
  NotificationManager::AddObserver(this, CurrencyManager::BalanceUpdated, &CurrencyButton::ShowBalance);
}
void CurrencyButton::ShowBalance() { currencyLabel->text = FormatText("{0:N0}", {CurrencyManager::CurrentBalance()}); }

void CoinImagePosition::Created() {
  if (instance)
    DestroyComponent();
  else
    instance = this;
}
}
