#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// What to keep and what to lay aside, at the first discard.
class FTUEDiscardHelpDialog : public PresentableCanvas {
 public:
  static void Show(std::function<void()> completionHandler);

 private:
  void FirstFrame() override;
  Ref<Button> done;
  FIELDS(PresentableCanvas, done)
};
}
