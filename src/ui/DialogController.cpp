#include "ui/DialogController.hpp"

#include "base/log.hpp"
#include "engine/time.hpp"

namespace cribbage {
REGISTER(DialogController)

Machine* DialogController::Animator() const { return Owner().Get<Machine>(); }

void DialogController::SetOpen(bool open) {
  if (std::exchange(isOpen, open) == open) return;
  auto* group = Owner().Get<engine::Group>();
  (group ? *group : Owner().Add<engine::Group>()).closing = !open;
}

void DialogController::Show() {
  dismissing = false;
  SetOpen(true);
  if (auto* animator = Animator()) animator->Set("Trig-Reset");
  if (auto* canvas = Owner().Get<Canvas>())
    canvas->order = NextSortingId(), canvas->openedAt = engine::TheClock().Real();
}

void DialogController::Dismiss() {
  SetOpen(false);
  if (auto* animator = Animator())
    animator->Set("Trig-Dismiss");
  else
    DialogDismissed();
}

void DialogController::DialogDismissed() {
  if (std::exchange(dismissing, true)) return LogWarning("Double Dismissing Dialog");
  const Ref<DialogController> self(*this);
  DialogFinished();
  if (self && autoDestruct) Owner().Destroy();
}
}
