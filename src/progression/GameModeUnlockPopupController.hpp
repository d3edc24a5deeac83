#pragma once
#include "ui/DialogPopup.hpp"

namespace cribbage {
// Tells in the lobby that the player's level has opened a mode.
class GameModeUnlockPopupController : public DialogPopup {
 public:
  int GetPriority() const override { return 1; }

 private:
  bool IsDue() override;
  PresentableCanvas* Open() override;
};
}
