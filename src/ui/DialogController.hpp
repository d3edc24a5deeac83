#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A dialog that stands in its scene and is shown and dismissed by its state machine, which hears Trig-Reset and
// Trig-Dismiss and reports its end with DialogDismissed, as in SceneDialogFrame.view.
class DialogController : public Component {
 public:
  engine::Signal<> DialogFinished;  // once for each time it was shown
  bool autoDestruct = true;
  FIELDS(Component, autoDestruct, reset, dismiss, Ends(&DialogController::DialogDismissed))

  virtual void Show();
  bool IsOpen() const { return isOpen; }
  void Dismiss();          // from here to the next Show, nothing in it answers
  void DialogDismissed();  // the end of the closing animation
  void Sample() override { Show(); }
  static int NextSortingId() { return ++nextSortingId; }

 protected:
  Machine* Animator() const;

 private:
  void SetOpen(bool open);
  Trigger reset{"Trig-Reset"}, dismiss{"Trig-Dismiss"};
  bool isOpen = true, dismissing = false;
  static inline int nextSortingId = 100;
};
}
