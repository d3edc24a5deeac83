#pragma once
#include "ui/PopupManager.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The wheel in the lobby's queue, once a day.
class DailyWheelPopupProvider : public IUIPopup {
 public:
  int GetPriority() const override { return 0; }
  void Initialize(IUIPopupManager& manager) override;
  std::optional<WaitForDialogResult> ShowPopup() override;
  void ClosePopup() override;
};

// Its place on the lobby's wall, there while a spin waits.
class DailyWheelButton : public Component {
 protected:
  void Created() override;
  void FirstFrame() override;
  void Sample() override { Owner().SetActive(true); }
};
}
