#include "table/overlays/PersistentMessages.hpp"

#include "ui/DialogController.hpp"

namespace cribbage {
REGISTER(NoMugNotification)
REGISTER(OpponentMugNotificatoin)
REGISTER(InsufficientTokenNotification)

void OpponentMugNotificatoin::Show(int count) {
  notificationText->text = fmt::format("Opponent counted {} pts!", count);
  Owner().SetActive(true);
}
void OpponentMugNotificatoin::Mug(const Handler& handler) {
  dismiss.Set();
  handler();
}
void OpponentMugNotificatoin::Skip(const Handler& handler) {
  Hide();
  handler();
}

void InsufficientTokenNotification::Created() {
  sharedNotification = this;
  Owner().SetActive(false);
}
void InsufficientTokenNotification::Show() {
  if (sharedNotification) sharedNotification->ShowNotification();
}
void InsufficientTokenNotification::ShowNotification() {
  if (Owner().Active()) return;
  if (auto* canvas = Owner().Get<Canvas>()) canvas->order = DialogController::NextSortingId();
  Owner().SetActive(true);
  reset.Set();
}
}
