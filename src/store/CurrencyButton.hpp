#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Shows the player's coins, always up to date.
class CurrencyButton : public Component {
 public:
  Ref<Label> currencyLabel;
  Ref<Object> coin;
  FIELDS(Component, currencyLabel, Optional(coin))
  static void HoldBack(int coins);     // those that still fly aren't shown; negative ones have landed
  static CurrencyButton* Uppermost();  // of all that are open; null when none is

 private:
  void Created() override;
  void FirstFrame() override;
  void ShowBalance();
  static inline int heldBack = 0;
  static inline engine::Signal<> landed;
  static inline std::vector<Ref<CurrencyButton>> all;
};

// Where flying coins land: the one made first.
class CoinImagePosition : public Component {
 public:
  static Object* GetCoinRectTransform() { return instance ? &instance->Owner() : nullptr; }

 private:
  void Created() override;
  static inline Ref<CoinImagePosition> instance;
};

// Coins fly into the purse that is seen; call it once the balance has grown. Its number shows what has landed.
engine::Task<> FlyCoins(Ref<Object> from, int amount);
void FlyComingCoins(int amount);  // as soon as the balance has grown
}
