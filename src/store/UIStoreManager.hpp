#pragma once
#include <string>

#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no store screens yet; the handler hears at once that it is closed.
class UIStoreManager : public InertPopup<0> {
 public:
  explicit UIStoreManager(std::function<void()> closed = {}) : closed(std::move(closed)) {}
  static Ptr<UIStoreManager> ShowQuickStore(std::string_view, const std::string&, std::function<void()> handler = {}) {
    return New<UIStoreManager>(std::move(handler));
  }
  static Ptr<UIStoreManager> ShowMainStore(std::function<void()> handler = {}) {
    return New<UIStoreManager>(std::move(handler));
  }
  bool StaysOpen() const override { return true; }
  std::optional<WaitForDialogResult> ShowPopup() override {
    if (auto tell = std::exchange(closed, {})) tell();
    return {};
  }

 private:
  std::function<void()> closed;
};
}
