#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
class CoinRewardLabel : public Component {
 public:
  Ref<Label> coinLabel;
  FIELDS(Component, coinLabel)
  void SetAmount(int64_t amount) { coinLabel->text = std::to_string(amount); }
};
}
