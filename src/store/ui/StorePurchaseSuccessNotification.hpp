#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Thanks for a purchase that brings nothing to look at.
class StorePurchaseSuccessNotification : public PresentableCanvas {
 public:
  static void Show(std::function<void()> handler);
  Ref<Button> done;
  FIELDS(PresentableCanvas, done)

 protected:
  void FirstFrame() override {
    done->clicked = [this] { Dismiss(); };
  }
};
}
