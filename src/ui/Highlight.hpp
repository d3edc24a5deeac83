#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Lifts its object above a dimmed screen, out of lists and frames too.
class Highlight : public Component {
 public:
  void Raise(int layer, int order, bool takesTaps = true);
  void Lower();
  bool IsRaised() const { return bool(raised); }

 private:
  Ref<Canvas> raised;
  Ref<engine::Group> passing;  // what takes no taps lets them through
};

// Lies on its target, wherever that goes, and taps on it. It is gone while the target can't be seen.
class TutorialHand : public Component {
 public:
  Ref<Object> target;
  bool fromBelow = false;  // then it taps on the lower right corner
  void Hide();

 private:
  void Frame() override;
  bool isHided = false;
};
}
