#include "progression/profile/PlayerProfileStatisticText.hpp"

#include <cmath>

namespace cribbage {
REGISTER(PlayerProfileStatisticText)

void PlayerProfileStatisticText::SetAmount(double amount) {
  SeString(fmt::format("{:.2f}", std::isnan(amount) ? 0 : amount));
}
void PlayerProfileStatisticText::SetPercent(double percent) { SeString(Percent(percent)); }
std::string PlayerProfileStatisticText::Percent(double fraction) {
  return fmt::format("{:.0f}%", std::isnan(fraction) ? 0 : std::round(fraction * 100));
}
}
