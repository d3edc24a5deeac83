#pragma once
#include "ui/InertPopup.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
class GameBoard;

// Tells that a level is reached.
// FIXME: without its reward; and in the lobby's queue there is nothing to tell yet.
class LevelUpDialog : public InertPopup<5> {
 public:
  static void Show(int64_t level, const GameBoard& board, std::function<void()> closed);
};

class LevelUpCanvas : public PresentableCanvas {
 public:
  int64_t level = 2;
  Ref<Label> levelLabel, message;
  Ref<Button> done;
  FIELDS(PresentableCanvas, levelLabel, message, done)

 protected:
  void FirstFrame() override;
};
}
