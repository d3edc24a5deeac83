#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A short overlay of the table. It has no clock: it ends when its animation reaches the state that dismisses it.
class NotificationController : public Component {
 public:
  std::function<void()> NotificationFinished;
  void NotificationClosed();

 private:
  void Destroyed() override { NotificationClosed(); }  // however it ends, the table goes on
  bool closed = false;
};

// Stays in the scene, hidden between two uses.
class PersistantNotificationController : public Component {
 public:
  void Show(std::function<void()> handler);
  virtual void NotificationFinished();

 private:
  std::function<void()> notificationHandler;
};
}
