#include "engine/ease.hpp"

namespace engine {
static float Fallen(float t) {  // a ball that bounces three times
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return n * (t - 1.5f / d) * (t - 1.5f / d) + .75f;
  if (t < 2.5f / d) return n * (t - 2.25f / d) * (t - 2.25f / d) + .9375f;
  return n * (t - 2.625f / d) * (t - 2.625f / d) + .984375f;
}

// Every curve is told by its way in; out is the same way back.
static float WayIn(Ease ease, float t) {
  switch (ease) {
    case Ease::In: return t * t;
    case Ease::InCubic: return t * t * t;
    case Ease::InSine: return 1 - std::cos(t * 1.5707963f);
    case Ease::InExpo: return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case Ease::InBack: return t * t * (2.70158f * t - 1.70158f);
    default: return t;
  }
}
static float WayOut(Ease in, float t) { return 1 - WayIn(in, 1 - t); }
static float Both(Ease in, float t) { return t < .5f ? WayIn(in, 2 * t) / 2 : .5f + WayOut(in, 2 * t - 1) / 2; }

float Eased(Ease ease, float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  switch (ease) {
    case Ease::Linear:
    case Ease::In:
    case Ease::InCubic:
    case Ease::InSine:
    case Ease::InExpo:
    case Ease::InBack: return WayIn(ease, t);
    case Ease::Out: return WayOut(Ease::In, t);
    case Ease::OutCubic: return WayOut(Ease::InCubic, t);
    case Ease::OutSine: return WayOut(Ease::InSine, t);
    case Ease::OutExpo: return WayOut(Ease::InExpo, t);
    case Ease::Back: return WayOut(Ease::InBack, t);
    case Ease::InOut: return Both(Ease::In, t);
    case Ease::InOutCubic: return Both(Ease::InCubic, t);
    case Ease::InOutSine: return Both(Ease::InSine, t);
    case Ease::InOutExpo: return Both(Ease::InExpo, t);
    case Ease::InOutBack: return Both(Ease::InBack, t);
    case Ease::Bounce: return Fallen(t);
    case Ease::Elastic: return 1 + std::exp2(-10 * t) * std::sin((t * 10 - .75f) * 2.0943951f);
  }
  return t;
}
}
