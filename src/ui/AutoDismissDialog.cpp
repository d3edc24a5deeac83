#include "ui/AutoDismissDialog.hpp"

namespace cribbage {
REGISTER(AutoDismissDialog)
REGISTER(animationAutoDismiss)

void AutoDismissDialog::Enabled() {
  if (auto* machine = Animator(); machine && resetOnEnable) machine->Set("Trig-Show");
}
}
