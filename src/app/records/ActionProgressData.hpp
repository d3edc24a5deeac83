#pragma once
#include "base/archive.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
ENUMERATION(EnumMoveType, None, Play, Crib, Hand)

// What a goal in a slot counts, as the back end or a saved goal describes it.
struct ActionProgressData {
  GameMode mode = GameMode::None;  // any
  EnumMoveType type{};             // anywhere
  std::string score, n, action;    // `n` may be a range or a choice until InitGoal
  int progress = 0, goal = 0;

  void InitGoal();
  ActionProgressData GetCopy() const { return *this; }
  std::string GetActionProgressClassName() const { return "ActionProgressSystem." + action; }
  void Fields(Archive& a);
};
}
