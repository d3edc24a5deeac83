#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// The lobby.
// FIXME: plain buttons for the modes that can be played, until the lobby is built.
class MainMenuController : public Component {
 public:
  static inline bool hasBeenDisplayed = false;  // its first round of popups in this run is over
  Ref<Button> classic, shotgun, resume;
  FIELDS(Component, classic, shotgun, resume)

 private:
  void FirstFrame() override;
};
}
