#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// One figure of the player's statistics. From which level it is shown is served under its name.
class PlayerProfileStatisticText : public Component {
 public:
  void SetState(bool state) { Owner().SetActive(state); }
  void SetAmount(int amount) { SeString(std::to_string(amount)); }
  void SetAmount(double amount);
  void SetPercent(double percent);
  void SeString(const std::string& text) { statisticValue->text = text; }
  static std::string Percent(double fraction);  // none is 0%

  std::string statisticName;
  Ref<Label> statisticValue;
  FIELDS(Component, statisticName, statisticValue)
};
}
