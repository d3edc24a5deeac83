#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The player tries on avatars and frames.
class ChangePortraitDialog {
 public:
  static void Show();
};
}
