#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// There is no video: the player may try again, or leave it.
class AdUnavailableDialog : public PresentableCanvas {
 public:
  // One of the two is told, also when the dialog goes with its scene: then it is the first.
  static void Show(std::function<void()> handler, std::function<void()> tryAgainHandler);

  Ref<Button> close, tryAgain;
  FIELDS(PresentableCanvas, close, tryAgain)

 protected:
  void FirstFrame() override;
  void Gone() override { Answer(handler); }

 private:
  void Answer(std::function<void()>& chosen);
  std::function<void()> handler, tryAgainHandler;
};
}
