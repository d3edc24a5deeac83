#pragma once
#include "ui/Curve.hpp"
#include "ui/Widgets.hpp"

// Objects that move by themselves, without a state machine.
namespace cribbage {
// Counts its time from whenever it is enabled; the progress goes on past 1.
class Animation_Base : public Component {
 public:
  float duration = 1;
  FIELDS(Component, duration)

 protected:
  void Enabled() override { Restart(); }
  void FirstFrame() override { Restart(); }
  void Frame() override;
  virtual void AnimationUpdate(float progress) = 0;

 private:
  void Restart();
  float timeRemaining = 0;
};

class Animation_Flash : public Animation_Base {
 public:
  Curve alphaCurve;
  FIELDS(Animation_Base, alphaCurve)

 private:
  void AnimationUpdate(float progress) override;
};

class BounceAnimation : public Component {
 public:
  float duration = 1, height = 30;
  FIELDS(Component, duration, height)

 private:
  void Enabled() override;
};

// Degrees a second about the x, y and z axis.
class RotateAnimation : public Component {
 public:
  Vec3 speed{0, 0, 360};
  FIELDS(Component, speed)

 private:
  void FirstFrame() override;
  void Frame() override;
  Vec3 rotation;
};

class ScaleInAnimation : public Component {
 public:
  float startScale = 0, duration = 1;
  FIELDS(Component, startScale, duration)

 private:
  void FirstFrame() override { StartRoutine(ScaleIn()); }
  engine::Routine ScaleIn();
};

class ShrinkAnimation : public Component {
 public:
  float duration = 2;
  Curve curve;
  bool loop = false;
  FIELDS(Component, duration, curve, loop)
  void StartAnimation();
  void EndAnimation();
  bool AnimationUpdate(float elapsed);  // false: it is over
  void SetProgress(float progress);

 private:
  void FirstFrame() override { StartAnimation(); }
  void Frame() override;
  float remainingTime = 0, initialScale = 1;
};

class TextColorTween : public Component {
 public:
  engine::Color _targetColor = engine::kWhite;
  float _tweenTime = .3f;
  bool _startFromAwake = false;
  FIELDS(Component, _targetColor, _tweenTime, _startFromAwake, Optional(_colorTweenedTextLabel))
  Label* ColorTweenedTextLabel() const { return _colorTweenedTextLabel.Get(); }
  void TweenTextToTargetColor();

 private:
  void Created() override;
  Ref<Label> _colorTweenedTextLabel;
};

class FaderActive : public Component {
 public:
  Ref<Object> faderImage;
  FIELDS(Component, faderImage)

 private:
  void FirstFrame() override;
};

class RatateRectObject : public Component {
  void Frame() override { ++Owner().turn; }
};
}
