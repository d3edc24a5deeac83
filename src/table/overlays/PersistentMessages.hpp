#pragma once
#include "table/overlays/NotificationController.hpp"

// Messages that stand in their scene, hidden between two uses.
namespace cribbage {
class NoMugNotification : public PersistantNotificationController {};

// Asks whether the opponent's count is right.
class OpponentMugNotificatoin : public Component {
 public:
  using Handler = std::function<void()>;
  void Show(int count);
  void Mug(const Handler& handler);
  void Skip(const Handler& handler);
  void Hide() { Owner().SetActive(false); }

 private:
  Ref<Label> notificationText;
  Trigger dismiss{"Trig-Dismiss"};
  FIELDS(Component, notificationText, dismiss, &OpponentMugNotificatoin::Hide)
};

// Lies above every dialog that is open.
class InsufficientTokenNotification : public Component {
 public:
  static void Show();
  void ShowNotification();
  void NotificationFinished() { Owner().SetActive(false); }

 private:
  void Created() override;
  Trigger reset{"Trig-Reset"};
  FIELDS(Component, reset, &InsufficientTokenNotification::NotificationFinished)
  static inline Ref<InsufficientTokenNotification> sharedNotification;
};
}
