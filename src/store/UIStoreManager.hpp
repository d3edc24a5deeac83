#pragma once
#include <string>

#include "ui/InertPopup.hpp"
#include "ui/InfoDialog.hpp"

namespace cribbage {
// FIXME: no store screens yet: whoever taps is told so, and the handler hears at once that it is closed.
class UIStoreManager : public InertPopup<0> {
 public:
  explicit UIStoreManager(std::function<void()> closed = {}, std::string message = {})
      : closed(std::move(closed)), message(std::move(message)) {}
  static Ptr<UIStoreManager> ShowQuickStore(std::string_view, const std::string& message,
                                            std::function<void()> handler = {}) {
    return New<UIStoreManager>(std::move(handler), message);
  }
  static Ptr<UIStoreManager> ShowMainStore(std::function<void()> handler = {}) {
    return New<UIStoreManager>(std::move(handler));
  }
  bool StaysOpen() const override { return true; }
  std::optional<WaitForDialogResult> ShowPopup() override {
    InfoDialog::ShowLegacy("The store isn't open yet", message.empty() ? "Please come back later." : message);
    if (auto tell = std::exchange(closed, {})) tell();
    return {};
  }

 private:
  std::function<void()> closed;
  std::string message;
};
}
