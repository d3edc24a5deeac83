#pragma once
#include "ui/PopupManager.hpp"

namespace cribbage {
// The entry of a feature with nothing to show yet: never due, and over at once when it is queued all the same.
template <int priority, bool isMain = false>
class InertPopup : public IUIPopup {
 public:
  bool IsMainPriority() const override { return isMain; }
  int GetPriority() const override { return priority; }
  void Initialize(IUIPopupManager&) override {}
  std::optional<WaitForDialogResult> ShowPopup() override { return {}; }
};
}
