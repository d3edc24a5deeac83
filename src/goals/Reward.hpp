#pragma once
#include "app/ItemTypes.hpp"

namespace cribbage {
// Something that a player receives.
// FIXME: only what others read until rewards are built.
class Reward {
 public:
  RewardType type{};
  int amount = 0;
};
}
