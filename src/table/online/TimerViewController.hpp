#pragma once
#include "table/online/MultiplayerMoveTimerController.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The seconds that a player has left, at his seat.
class TimerViewController : public Component {
 private:
  void Frame() override;
  bool IsRelevant(const MoveTimerState& timer) const;
  Ref<Object> timer;
  Ref<Label> timerLabel;
  Ref<Picture> timerOverlay;
  FIELDS(Component, timer, timerLabel, timerOverlay)
  Ref<MultiplayerMoveTimerController> timerController;
};
}
