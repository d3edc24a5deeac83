#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Covers the screen while its caller works.
class ActivityOverlay : public PresentableCanvas {
 public:
  static Ref<ActivityOverlay> Show();
  void Dismiss() override;

 protected:
  void Created() override;
};

// Only swallows input.
class ActionBlockerOverlay : public PresentableCanvas {
 public:
  static Ref<ActionBlockerOverlay> Show();
};
}
