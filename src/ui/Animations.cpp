#include "ui/Animations.hpp"

#include "engine/time.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(Animation_Flash)
REGISTER(BounceAnimation)
REGISTER(RotateAnimation)
REGISTER(ScaleInAnimation)
REGISTER(ShrinkAnimation)
REGISTER(TextColorTween)
REGISTER(FaderActive)
REGISTER(RatateRectObject)

static float Elapsed() { return float(engine::TheClock().Delta()); }

void Animation_Base::Restart() {
  timeRemaining = duration;
  AnimationUpdate(0);
}
void Animation_Base::Frame() {
  timeRemaining -= Elapsed();
  AnimationUpdate(1 - timeRemaining / duration);
}
void Animation_Flash::AnimationUpdate(float progress) { Owner().alpha = alphaCurve(progress); }

void BounceAnimation::Enabled() {
  const Vec at = Owner().place.pos;
  engine::InOrder({engine::Move(Owner(), {at.x, at.y - height}, duration * .2).Eased(engine::Ease::Out),
                   engine::Move(Owner(), at, duration * .8).Eased(engine::Ease::Bounce)});
}

static float FullTurn(float degrees) { return std::fmod(std::fmod(degrees, 360.f) + 360, 360.f); }
// The z axis points at the player, so that a positive turn is counter-clockwise.
void RotateAnimation::FirstFrame() { rotation = {0, FullTurn(Owner().yaw), FullTurn(-Owner().turn)}; }
void RotateAnimation::Frame() {
  rotation = rotation + speed * Elapsed();
  Owner().yaw = rotation.y;
  Owner().turn = -rotation.z;
}

engine::Routine ScaleInAnimation::ScaleIn() {
  const float end = Owner().scale;
  for (float progress = 0; progress < 1; progress += Elapsed() / duration) {
    Owner().scale = startScale + (end - startScale) * progress;
    co_await engine::NextFrame();
  }
  Owner().scale = end;
}

void ShrinkAnimation::StartAnimation() {
  initialScale = Owner().scale;
  remainingTime = duration;
}
void ShrinkAnimation::EndAnimation() {
  remainingTime = 0;
  Owner().scale = initialScale;
}
void ShrinkAnimation::Frame() { AnimationUpdate(Elapsed()); }
bool ShrinkAnimation::AnimationUpdate(float elapsed) {
  if (remainingTime >= 0) {
    remainingTime -= elapsed;
    SetProgress(std::clamp(1 - remainingTime / duration, 0.f, 1.f));
    return true;
  }
  if (!loop) return false;
  SetProgress(0);
  remainingTime = duration;
  return true;
}
void ShrinkAnimation::SetProgress(float progress) { Owner().scale = initialScale * curve(progress); }

void TextColorTween::Created() {
  if (!_colorTweenedTextLabel) _colorTweenedTextLabel = Owner().Get<Label>();
  if (_startFromAwake) TweenTextToTargetColor();
}
void TextColorTween::TweenTextToTargetColor() {
  auto* label = _colorTweenedTextLabel.Get();
  if (!label) return;
  const auto from = label->color.a || !label->style ? label->color : label->style->color;
  engine::Animate(*label, _tweenTime, [label, from, to = _targetColor](float t) { label->color = Mixed(from, to, t); });
}

void FaderActive::FirstFrame() { engine::Fade(*faderImage, .98f, .25); }
}
