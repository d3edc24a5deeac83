#include "ui/MomentDialog.hpp"

namespace cribbage {
void MomentDialog::FirstFrame() {
  if (done) done->clicked = [this] { Dismiss(); };
  if (auto* anywhere = Owner().Get<Tap>()) anywhere->clicked = [this] { Dismiss(); };
}
}
