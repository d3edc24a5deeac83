#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Asks before something is done that can't be undone; the handler hears the answer once.
class ConfirmDialog : public PresentableCanvas {
 public:
  static ConfirmDialog& Show(std::function<void(bool)> handler);
  void Reset();  // the player confirms
  void Dismiss() override;

  Ref<Button> confirm, cancel;
  Ref<Label> message;
  FIELDS(PresentableCanvas, confirm, cancel, Optional(message))

 protected:
  void FirstFrame() override;
  void Gone() override { Tell(false); }

  std::function<void(bool)> handler;

 private:
  void Tell(bool confirmed);
  void Answer(bool confirmed);
};
}
