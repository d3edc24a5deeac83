#pragma once
#include "ui/MomentDialog.hpp"

namespace cribbage {
// The golden hand may be used from now on.
class GoldenHandUnlockedDialog : public MomentDialog {
 public:
  static void Show(std::function<void()> handler, bool force = false);  // at once when it is unlocked already
  void Dismiss() override;                                              // and unlocks it
};
}
