#pragma once
#include "ui/DialogController.hpp"

namespace cribbage {
// A dialog whose states end by themselves.
class AutoDismissDialog : public DialogController {
 public:
  bool resetOnEnable = false;
  FIELDS(DialogController, resetOnEnable)

 protected:
  void Enabled() override;
};
class animationAutoDismiss : public DialogController {};
}
