#include "table/overlays/NotificationController.hpp"

namespace cribbage {
REGISTER(NotificationController)

void NotificationController::NotificationClosed() {
  if (std::exchange(closed, true)) return;
  if (const auto finished = std::exchange(NotificationFinished, {})) finished();
  if (Alive()) Owner().Destroy();
}

void PersistantNotificationController::Show(std::function<void()> handler) {
  notificationHandler = std::move(handler);
  Owner().SetActive(true);
}
void PersistantNotificationController::NotificationFinished() {
  const auto handler = std::exchange(notificationHandler, {});
  Owner().SetActive(false);
  if (handler) handler();
}

// On the dismiss state of an overlay.
class NotificationDismissed : public engine::StateBehaviour {
  bool EndsScreen() const override { return true; }
  void Entered(Machine&) override {
    if (auto* overlay = Owner().GetInParents<NotificationController>())
      overlay->NotificationClosed();
    else if (auto* persistent = Owner().GetInParents<PersistantNotificationController>())
      persistent->NotificationFinished();
  }
};
REGISTER(NotificationDismissed)
}
