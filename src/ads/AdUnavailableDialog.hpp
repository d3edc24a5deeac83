#pragma once
#include "ui/InfoDialog.hpp"

namespace cribbage {
struct AdUnavailableDialog {
  static void Show(const std::function<void()>& handler, const std::function<void()>& tryAgainHandler) {
    InfoDialog::Show("No video", "There is no video to watch right now.",
                     InfoDialog::ButtonDefinition{"Try again", tryAgainHandler},
                     InfoDialog::ButtonDefinition{"Close", handler});
  }
};
}
