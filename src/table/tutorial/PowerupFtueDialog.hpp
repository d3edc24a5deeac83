#pragma once
#include "core/rules/Enums.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Introduces a power-up where its button will stand.
class PowerupFtueDialog : public PresentableCanvas {
 public:
  using Handler = std::function<void(PowerupFtueDialog&)>;
  static PowerupFtueDialog* Show(PowerupType powerupType, Handler triggerHandler, Handler completionHandler);
  void TriggerPowerup();
  void DismissWhenUsed();
  static void PointAt(Object& arrow, const Object& button);
  void Dismiss() override;

 private:
  void FirstFrame() override;
  Ref<Button> trigger, done;
  Ref<Object> arrowButtonTransform;
  FIELDS(PresentableCanvas, trigger, done, arrowButtonTransform)
  PowerupType type{};
  Handler triggered, dismissed;
  bool isArmed = false;
};
}
