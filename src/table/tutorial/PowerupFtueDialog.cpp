#include "table/tutorial/PowerupFtueDialog.hpp"

#include "engine/world.hpp"

namespace cribbage {
REGISTER(PowerupFtueDialog)

PowerupFtueDialog* PowerupFtueDialog::Show(PowerupType powerupType, Handler triggerHandler, Handler completionHandler) {
  auto* dialog = LoadView<PowerupFtueDialog>(AssetTypeConfig::PowerUpFtue, powerupType);
  if (!dialog) return nullptr;
  dialog->triggered = std::move(triggerHandler);
  dialog->dismissed = std::move(completionHandler);
  return dialog;
}
void PowerupFtueDialog::FirstFrame() {
  trigger->clicked = [this] { TriggerPowerup(); };
  done->clicked = [this] { Dismiss(); };
  const auto* place = engine::TheWorld().Find("PowerUpContainer");
  if (arrowButtonTransform && place) arrowButtonTransform->SetPosition(place->Position());
}
void PowerupFtueDialog::TriggerPowerup() {
  if (const auto trigger = triggered) trigger(*this);
}
void PowerupFtueDialog::Dismiss() {
  if (const auto tell = std::exchange(dismissed, {})) tell(*this);
  PresentableCanvas::Dismiss();
}
}
