#pragma once
#include "ui/Widgets.hpp"

// Small labels of the lobby and the reward screens.
namespace cribbage {
// The player's level, always up to date.
class LevelLabel : public Component {
 public:
  Ref<Label> levelLabel;
  std::string pattern = "Level {0}";
  FIELDS(Component, levelLabel, pattern)

 private:
  void FirstFrame() override;
  void Show();
};

class CoinRewardLabel : public Component {
 public:
  Ref<Label> coinLabel;
  FIELDS(Component, coinLabel)
  void SetAmount(int64_t amount) { coinLabel->text = std::to_string(amount); }
};

// Shows the multiplier of the running event.
class MultiplierLabel : public Component {
 public:
  Ref<Object> label2X, label3X, label4X, otherElements;
  FIELDS(Component, label2X, label3X, label4X, Optional(otherElements))

 private:
  void Enabled() override;
};
}
