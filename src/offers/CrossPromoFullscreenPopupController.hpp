#pragma once
#include <functional>

#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: promotes nothing yet; the handler still hears that it is over.
class CrossPromoFullscreenPopupController : public InertPopup<20> {
 public:
  explicit CrossPromoFullscreenPopupController(std::function<void()> completionHandler = {})
      : completionHandler(std::move(completionHandler)) {}
  std::optional<WaitForDialogResult> ShowPopup() override {
    if (auto tell = std::exchange(completionHandler, {})) tell();
    return {};
  }

 private:
  std::function<void()> completionHandler;
};
}
