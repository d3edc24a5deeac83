#include "ui/particles/_Particle.hpp"

#include "base/random.hpp"

namespace cribbage {
REGISTER(_Particle)

static constexpr float kStep = .02f, kFadeEnd = .01f;
static float Varied(float value, bool random) { return random ? Rng().Range(value * .5f, value * 1.5f) : value; }

void _Particle::FirstFrame() {
  _delta = set._Delta;
  _deltaset = _delta.x * _delta.x + _delta.y * _delta.y + _delta.z * _delta.z >= 9.99999944e-11f;
  _gravityset = set._Gravity * .5f;
  _pingponggravity = set._PingPongGravity;
  if (set._SpriteResizerMax == 0) set._SpriteResizerMax = 1;
  ResetParticle();
}

void _Particle::ResetParticle() {
  _ticktock = set._Burst ? 0 : Rng().Range(set._RandomStart * .05f, set._RandomStart);
  _life = Varied(set._Life, set._RandomLife);
  ChooseColour();
  ChoosePlace();
  ChooseMotion();
  Owner().scale = Rng().Range(set._SpriteResizer, set._SpriteResizerMax);
}

void _Particle::ChooseColour() {
  _colourset = set._ParticleColour;
  if (set._RandomAlpha) _colourset.a = Rng().Range(0.f, 1.f);
  struct Channel {
    float& value;
    bool none, locked;
  };
  const Channel channels[] = {{_colourset.r, set._NoRed, set._LockRed},
                              {_colourset.g, set._NoGreen, set._LockGreen},
                              {_colourset.b, set._NoBlue, set._LockBlue}};
  for (auto& [value, none, locked] : channels)
    if (none) value = 0;
  for (auto& [value, none, locked] : channels)
    if (set._ColourMixer && !none && !locked) value = Rng().Range(0.f, 1.f);
  if (set._Desaturate > 0) {
    const float amount = Varied(set._Desaturate, set._RandomDesaturate);
    const float grey = .3f * _colourset.r + .6f * _colourset.g + .1f * _colourset.b;
    for (auto& channel : channels) channel.value += (grey - channel.value) * amount;
  }
  Show({_colourset.r, _colourset.g, _colourset.b, 0});  // until a step shows it
  _colour = _colourset;
  _fadein = set._FadeIn;
  _fadeout = Varied(set._FadeOut, set._RandomFade);
  _fadeoutdelay = set._FadeOutDelay;
  if (_fadein > 0) _colour.a = 0;
  if (set._Flicker > 0) {
    _flicker = set._Flicker;
    _flickercolour = {_colour.r / 4, _colour.g / 4, _colour.b / 4, _colour.a / 4};
    _flickermod = Rng().Range(0, 2) * 2 - 1;
  }
}

void _Particle::ChoosePlace() {
  if (set._PopPop >= 1 && _parent) {
    _parent->PopPopCounter();
    position = {_parent->_Origin.x, _parent->_Origin.y, 0};
    return;
  }
  const Vec reach = set._UseFullView && _parent ? _parent->_View * .5f : set._AreaOfFx;
  const Object* parent = Owner().Parent();
  const Vec middle = set._UseFullView || !parent ? Vec() : parent->place.pos;
  position.x = middle.x + Rng().Range(-reach.x, reach.x);
  position.y = -middle.y + Rng().Range(-reach.y, reach.y);
  position.z = 0;
}

void _Particle::ChooseMotion() {
  _speed = Varied(set._Speed, set._RandomSpeed);
  if (!_deltaset) {
    _delta.x = Rng().Range(-1.f, 1.f);
    _delta.y = Rng().Range(-1.f, 1.f);
  }
  _gravity = _gravityset;
  if (set._RandomGravity) {
    _gravity.x = Varied(_gravityset.x, true);
    _gravity.y = Varied(_gravityset.y, true);
    _gravity.z = 0;
  }
  _rotate.x = Varied(set._Rotate.x, set._RandomRotate);
  _rotate.y = Varied(set._Rotate.y, set._RandomRotate);
  _rotate.z = Varied(set._Rotate.z, set._RandomRotate);
  _rotate = _rotate * float(Rng().Range(0, 2) * 2 - 1);
}

void _Particle::FixedStep() {
  if (_ticktock > 0) {
    --_ticktock;
    return;
  }
  Move(kStep);
  if (!LivesOn(Fade(kStep))) {
    if (set._Burst) return Owner().Destroy();
    ResetParticle();
  }
  PingPong();
  Flicker();
  Show(_flickermod == -1 ? _colour : _flickercolour);
}

void _Particle::Move(float elapsed) {
  _speed += set._Throttle;
  _gravity = _gravity * 1.05f;
  position = position + (_delta * _speed + _gravity) * elapsed;
  Owner().yaw += _rotate.y * elapsed;
  Owner().turn -= _rotate.z * elapsed;
}

bool _Particle::Fade(float elapsed) {
  const auto approach = [&](float goal, float rate) {
    _colour.a += (goal - _colour.a) * std::clamp(rate * elapsed, 0.f, 1.f);
  };
  if (_fadein > 0) {
    if (std::abs(_colourset.a - _colour.a) > kFadeEnd)
      approach(_colourset.a, _fadein);
    else
      _fadein = 0;
  } else if (_fadeoutdelay > 0) {
    --_fadeoutdelay;
  } else if (_fadeout > 0) {
    if (_colour.a <= kFadeEnd) return false;
    approach(0, _fadeout);
  }
  return true;
}

bool _Particle::LivesOn(bool visible) {
  if (_life <= 0) return visible;
  return --_life >= 1 && visible;
}

void _Particle::PingPong() {
  if (set._PingPongGravity == 0) return;
  if (_pingponggravity > 0) {
    --_pingponggravity;
    return;
  }
  _pingponggravity = set._PingPongGravity;
  _gravity = _gravityset = _gravityset * -1;
  _delta = _delta * -1;
  _speed = set._Speed;
}

void _Particle::Flicker() {
  if (_flicker <= 0 || --_flicker >= 1) return;
  _flicker = set._Flicker;
  _flickermod = -_flickermod;
}

void _Particle::Show(const FloatColor& colour) {
  Owner().place.pos = {position.x, -position.y};
  if (auto* picture = Owner().Get<Picture>()) picture->tint = colour.To32();
}
}
