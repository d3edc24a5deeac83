#include "core/ai/TrueSkill.hpp"

#include <cmath>
#include <numbers>

namespace cribbage {
static double Square(double x) { return x * x; }
static double Density(double x) { return std::exp(-x * x / 2) / std::sqrt(2 * std::numbers::pi); }
static double Below(double x) { return std::erfc(-x / std::numbers::sqrt2) / 2; }

SkillRating TrueSkill::After(const SkillRating& player, const SkillRating& opponent, bool won) {
  const double variance = Square(player.standardDeviation) + Square(dynamics);
  const double spread = std::sqrt(2 * Square(beta) + variance + Square(opponent.standardDeviation) + Square(dynamics));
  const double sign = won ? 1 : -1, lead = sign * (player.mean - opponent.mean) / spread;
  // Far below the expected, the quotient of the two tiny numbers goes towards -lead.
  const double surprise = lead < -30 ? -lead : Density(lead) / Below(lead);
  const double certainty = surprise * (surprise + lead);
  return {player.mean + sign * variance / spread * surprise,
          std::sqrt(variance * (1 - variance / Square(spread) * certainty))};
}
}
