#pragma once
#include "ui/DialogPopup.hpp"

namespace cribbage {
// An invitation opens the dialog with the friend's room in it.
class PlayWithFriendsDialogPopupController : public DialogPopup {
 public:
  bool IsMainPriority() const override { return true; }
  int GetPriority() const override { return 100; }

 private:
  bool IsDue() override;
  PresentableCanvas* Open() override;
};
}
