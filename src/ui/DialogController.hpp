#pragma once
#include "base/event.hpp"
#include "engine/machine.hpp"

namespace cribbage {
// A dialog that stands in its scene and is shown and dismissed by its state machine.
class DialogController : public engine::Component {
 public:
  Event<> DialogFinished;  // once for each time it was shown
  bool autoDestruct = true;
  FIELDS(Component, autoDestruct)

  virtual void Show();
  void Dismiss();
  void DialogDismissed();  // the end of the closing animation
  static int NextSortingId() { return ++nextSortingId; }

 protected:
  engine::Machine* Animator() const;

 private:
  bool dismissing = false;
  static inline int nextSortingId = 100;
};
}
