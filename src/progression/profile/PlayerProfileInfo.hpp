#pragma once
#include "progression/profile/PlayerProfileStatisticText.hpp"

namespace cribbage {
// A page or panel of the profile; filled once, when the dialog opens.
class PlayerProfileInfo : public Component {
 public:
  virtual void Initialize() = 0;
  void SetStatisticTextState();  // shows the figures that the player's level has come to
};
}
