#include "progression/profile/PlayerProfileTabButton.hpp"

namespace cribbage {
REGISTER(PlayerProfileTabButton)

void PlayerProfileTabButton::Created() {
  if (!tabButton) tabButton = Owner().Get<Toggle>();
}
void PlayerProfileTabButton::InitializeButton(std::function<void()> action) {
  tabButton->changed.Add(*this, [action = std::move(action)](bool on) {
    if (on) action();
  });
}
void PlayerProfileTabButton::SetButtonActive(bool state) {
  tabButton->Set(state);
  if (mainTab) mainTab->SetActive(state);
}
void PlayerProfileTabButton::SetState(bool state) { Owner().SetActive(state); }
}
