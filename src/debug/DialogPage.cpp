#include "debug/DialogPage.hpp"

namespace cribbage {
void DialogPage::Opens(const char* key, std::function<void()> open) {
  Owner().Find(key)->Get<Button>()->clicked = [this, key, open = std::move(open)] {
    if (Guarded(key, open)) CloseConsole();
  };
}
}
