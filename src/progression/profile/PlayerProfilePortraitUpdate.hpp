#pragma once
#include "engine/living.hpp"

namespace cribbage {
// Puts on the avatar and the frame of a bundle as soon as it was bought.
class PlayerProfilePortraitUpdate : public engine::Living {
 public:
  PlayerProfilePortraitUpdate();
};
}
