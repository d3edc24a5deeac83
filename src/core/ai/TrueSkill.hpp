#pragma once

namespace cribbage {
// A player's strength, as mean and uncertainty.
struct SkillRating {
  double mean = 25, standardDeviation = 25 / 3.;
  bool operator==(const SkillRating&) const = default;
};

// The TrueSkill method for two players and games without draws.
struct TrueSkill {
  static constexpr double beta = 25 / 6., dynamics = 25 / 300.;
  static SkillRating After(const SkillRating& player, const SkillRating& opponent, bool won);
};
}
