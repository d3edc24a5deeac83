#pragma once
#include "ui/DialogPopup.hpp"

namespace cribbage {
// The queue's entry of the rating prompt.
class ReviewDialogPopup : public DialogPopup {
 public:
  int GetPriority() const override { return 10; }

 private:
  bool IsDue() override;
  PresentableCanvas* Open() override;
};
}
