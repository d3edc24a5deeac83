#pragma once
#include <optional>

#include "core/ai/TrueSkill.hpp"

namespace cribbage {
class GameBoard;

// How well the player plays, learnt from games against opponents of known strength.
struct ZentoSkillHelper {
  static void UpdatePlayerSkill(const GameBoard& board);
  static SkillRating GetPlayerRating();
  static std::optional<SkillRating> GetAIRating(const GameBoard* board);  // none for an unknown opponent
};
}
