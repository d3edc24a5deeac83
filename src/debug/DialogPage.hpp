#pragma once
#include "debug/TabPanel.hpp"

namespace cribbage {
// A page whose keys open dialogs of the game. The console closes then, since it would hide them.
class DialogPage : public TabPanel {
 protected:
  void Opens(const char* key, std::function<void()> open);
};
}
