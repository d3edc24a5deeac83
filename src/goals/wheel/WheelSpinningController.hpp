#pragma once
#include "goals/wheel/SpinWheelAnimationController.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The wheel's screen. Nothing on it answers from a tap on "Spin" until the wheel has stopped.
class WheelSpinningController : public PresentableCanvas {
 public:
  void SetupWheel(DailyWheelController& controller, std::function<void()> completionHandler);

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  void InitWheel();
  void InitSector();
  void SetSectorRewardData(size_t index, int amount, const std::string& spriteID);
  void SetButtonState();
  void SetCollectButtonState();
  void SetCollectCountText();
  void SetSpinButtonState();
  void SetActiveSpinButton(bool active);
  void ShowNextPrice();

  void SpinButtonPress();
  void PayForSpin();
  void Spin();
  void CloseDailyWheel();
  engine::Routine WheelRoutine();
  void WheelHasStopped();
  void WhenRewardScaleAnimStart();
  void WhenRewardFlyAnimStart();

  Ref<Tap> spinButton, closeButton;
  Ref<Button> collectButton;
  Ref<Object> wheel, collectCount;
  Ref<Faces> slate, price;
  Ref<Label> collectCountText;
  Ref<SpinWheelAnimationController> wheelAnimatorController;
  std::vector<Ref<SpinWheelSector>> spinWheelSectors;
  FIELDS(PresentableCanvas, spinButton, closeButton, collectButton, wheel, collectCount, slate, price, collectCountText,
         wheelAnimatorController, spinWheelSectors)

  Ref<DailyWheelController> dailyWheelController;
  float wheelAngleSector = 45;
  int targetSectorWinResult = 0;
  bool isBusy = false, isClosing = false;
};
}
