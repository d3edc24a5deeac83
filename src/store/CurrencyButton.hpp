#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Shows the player's coins, always up to date.
class CurrencyButton : public Component {
 public:
  Ref<Label> currencyLabel;
  FIELDS(Component, currencyLabel)
  static void HoldBack(int coins);  // those that still fly aren't shown; negative ones have landed

 private:
  void FirstFrame() override;
  void ShowBalance();
  static inline int heldBack = 0;
  static inline engine::Signal<> landed;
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
engine::Task<> FlyCoins(Object& from, int amount);
}
