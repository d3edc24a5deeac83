#include "ui/DialogController.hpp"

#include "engine/screen.hpp"

namespace cribbage {
engine::Machine* DialogController::Animator() const { return Owner().Get<engine::Machine>(); }

void DialogController::Show() {
  dismissing = false;
  if (auto* animator = Animator()) animator->Set("Trig-Reset");
  if (auto* canvas = Owner().Get<engine::Canvas>()) canvas->order = NextSortingId();
}

void DialogController::Dismiss() {
  if (auto* animator = Animator())
    animator->Set("Trig-Dismiss");
  else
    DialogDismissed();
}

void DialogController::DialogDismissed() {
  if (std::exchange(dismissing, true)) return LogWarning("Double Dismissing Dialog");
  DialogFinished.Raise();
  if (autoDestruct) Owner().Destroy();
}
}
