#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Shows the player's coins, always up to date.
class CurrencyButton : public Component {
 public:
  Ref<Label> currencyLabel;
  FIELDS(Component, currencyLabel)

 private:
  void FirstFrame() override;
  void ShowBalance();
};

// Where flying coins land: the one made first.
class CoinImagePosition : public Component {
 public:
  static Object* GetCoinRectTransform() { return instance ? &instance->Owner() : nullptr; }

 private:
  void Created() override;
  static inline Ref<CoinImagePosition> instance;
};
}
