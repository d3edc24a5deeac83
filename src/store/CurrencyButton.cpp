#include "store/CurrencyButton.hpp"

#include "app/NotificationManager.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "store/CurrencyManager.hpp"
#include "ui/widgets/FlyingReward.hpp"

namespace cribbage {
REGISTER(CurrencyButton)
REGISTER(CoinImagePosition)

void CurrencyButton::Created() {
  std::erase_if(all, [](auto& purse) { return !purse; });
  all.push_back(*this);
}
CurrencyButton* CurrencyButton::Uppermost() {
  const auto found =
      std::find_if(all.rbegin(), all.rend(), [](auto& purse) { return purse && purse->ActiveAndEnabled(); });
  return found == all.rend() ? nullptr : found->Get();
}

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

engine::Task<> FlyCoins(Ref<Object> from, int amount) {
  const auto* purse = CurrencyButton::Uppermost();
  if (!purse || amount <= 0) return engine::Finished();
  CurrencyButton::HoldBack(amount);
  return FlyReward(
      {.amount = amount, .from = from, .to = purse->coin ? purse->coin : Ref(purse->Owner()), .landed = [](int part) {
         CurrencyButton::HoldBack(-part);
       }});
}
static engine::Routine AwaitCoins(int amount) {
  constexpr double kLongest = 10;
  const auto before = PlayFabManager::CoinBalance();
  const auto end = engine::TheClock().Real() + kLongest;
  co_await engine::Until([=] { return PlayFabManager::CoinBalance() > before || engine::TheClock().Real() > end; });
  if (PlayFabManager::CoinBalance() > before) FlyCoins({}, amount).Forget();
}
void FlyComingCoins(int amount) { engine::SharedHost().StartRoutine(AwaitCoins(amount)); }
}
