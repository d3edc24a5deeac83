#include "table/tutorial/PowerupFtueDialog.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "engine/world.hpp"

namespace cribbage {
REGISTER(PowerupFtueDialog)

PowerupFtueDialog* PowerupFtueDialog::Show(PowerupType powerupType, Handler triggerHandler, Handler completionHandler) {
  auto* dialog = LoadView<PowerupFtueDialog>(AssetTypeConfig::PowerUpFtue, powerupType);
  if (!dialog) return nullptr;
  dialog->type = powerupType;
  dialog->triggered = std::move(triggerHandler);
  dialog->dismissed = std::move(completionHandler);
  return dialog;
}
void PowerupFtueDialog::FirstFrame() {
  trigger->clicked = [this] { TriggerPowerup(); };
  done->clicked = [this] { Dismiss(); };
  if (const auto* button = engine::TheWorld().Find(fmt::format("{}Button", Name(type))))
    PointAt(*arrowButtonTransform, *button);
}
void PowerupFtueDialog::PointAt(Object& arrow, const Object& button) {
  constexpr Vec kBeside{-84, -84};
  arrow.SetPosition(button.Bounds().Center() + kBeside);
}
void PowerupFtueDialog::TriggerPowerup() {
  if (const auto trigger = triggered) trigger(*this);
}
// As at the table: the first tap takes it up, the second uses it.
void PowerupFtueDialog::DismissWhenUsed() {
  if (std::exchange(isArmed, true)) return;
  trigger->Owner().GetInChildren<Label>()->text = "Tap again";
  NotificationManager::AddObserver(this, Notifications::PowerupActivated, [this] { Dismiss(); });
}
void PowerupFtueDialog::Dismiss() {
  if (const auto tell = std::exchange(dismissed, {})) tell(*this);
  PresentableCanvas::Dismiss();
}
}
