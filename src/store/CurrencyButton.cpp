#include "store/CurrencyButton.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "store/CurrencyManager.hpp"
#include "ui/widgets/FlyingReward.hpp"

namespace cribbage {
REGISTER(CurrencyButton)
REGISTER(CoinImagePosition)

void CurrencyButton::FirstFrame() {
  ShowBalance();
  NotificationManager::AddObserver(this, CurrencyManager::BalanceUpdatedNotification, &CurrencyButton::ShowBalance);
  landed.Add(*this, [this] { ShowBalance(); });
}
void CurrencyButton::ShowBalance() {
  const auto shown = std::max<int64_t>(0, CurrencyManager::CurrentBalance() - heldBack);
  currencyLabel->text = FormatText("{0:N0}", {shown});
}
void CurrencyButton::HoldBack(int coins) {
  heldBack = std::max(0, heldBack + coins);
  landed();
}

void CoinImagePosition::Created() {
  if (instance)
    DestroyComponent();
  else
    instance = this;
}

engine::Task<> FlyCoins(Object& from, int amount) {
  Object* purse = CoinImagePosition::GetCoinRectTransform();
  if (!purse || amount <= 0) return engine::Finished();
  CurrencyButton::HoldBack(amount);
  return FlyReward(
      {.amount = amount, .from = from, .to = purse, .landed = [](int part) { CurrencyButton::HoldBack(-part); }});
}
}
