#pragma once
#include "goals/wheel/SpinWheelSector.hpp"

namespace cribbage {
class DailyWheelController;

// All that moves at the wheel besides the wheel itself: panels, pointer, lamps, and the prize on its way.
class SpinWheelAnimationController : public Component {
 public:
  // in this order for each prize, the last one when the wheel has gone
  engine::Signal<> OnRewardScaleAnimStart, OnRewardFlyAnimStart, OnRewardFlyAnimReachEndPoint, OnRewardFlyAnimFinish,
      OnRewardTakedAnimationFinish;

  void Setup(Object& wheel, DailyWheelController& controller, float wheelAngleSector, bool showsPrizesAtEnd);
  void WheelMoveIn();
  void MoveInPanel();
  void MoveOutPanel();
  void MoveInPanelWithoutTapBtn() { MoveInPanel(); }
  void AppearArrow() { tapToSpinAnimator->Set("isAppear"); }
  void DisappearArrow() { tapToSpinAnimator->Set("disAppear"); }
  void StartLightsAnim();
  void EndLightsAnim();
  void FlyAnim(const SpinWheelSector& won);
  void StopFlyCoroutine();
  void CloseWithOutReward();
  void CloseWithReward();
  void SpinWheelIsHided();
  void ExecuteRewardTakedAnimationEvent() { OnRewardTakedAnimationFinish(); }

 protected:
  void LateFrame() override;

 private:
  void CommonClose();
  void PosePointer();
  void LightLamps(int first);
  engine::Routine ChaseLights();
  engine::Routine E_FlyAnim(std::string art, std::string amount, Vec from);

  Ref<Machine> wheelAnimator, curtainAnimator, buttonContainerAnimator, tapToSpinAnimator, closeButton, tickerAnimation;
  std::vector<Ref<Object>> lights;
  Ref<Object> endPoint, flyRewardObj, inner;
  Ref<Picture> flyRewardImage;
  Ref<Label> amount;
  Ref<Particles> rewardTakedParticle, collectRewardParticle;
  engine::View detailedReward;
  float flyAnimTime = .6f, flyScaleSize = 1.8f, tickSoundPosition = .65f;
  int lightAnimTailSize = 5, lightAnimFullAlphaCount = 3;
  FIELDS(Component, wheelAnimator, curtainAnimator, buttonContainerAnimator, tapToSpinAnimator, closeButton,
         tickerAnimation, lights, endPoint, flyRewardObj, inner, flyRewardImage, amount, rewardTakedParticle,
         collectRewardParticle, detailedReward, flyAnimTime, flyScaleSize, tickSoundPosition, lightAnimTailSize,
         lightAnimFullAlphaCount)

  Ref<Object> wheel;
  Ref<DailyWheelController> controller;
  engine::RoutineHandle chase, flight;
  float wheelAngleSector = 45, posedAt = -1;
  bool isCloseWithOutReward = false, dailyWheelRewardScreenEnabled = false, isSectorTickPlayed = true;
};
}
