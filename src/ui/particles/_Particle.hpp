#pragma once
#include "ui/particles/_ParticleSystem.hpp"

namespace cribbage {
// One picture of an effect: moves, turns, fades and flickers, and begins anew at another place when its life ends.
class _Particle : public Component {
 public:
  ParticleSettings set;
  Ref<_ParticleSystem> _parent;
  void ResetParticle();

  FloatColor _colour;
  Vec3 position, _gravity, _delta;
  float _speed = 0, _life = 0, _ticktock = 0;
  int _flickermod = -1;

 private:
  void FirstFrame() override;
  void FixedStep() override;
  void ChooseColour();
  void ChoosePlace();
  void ChooseMotion();
  void Move(float elapsed);
  bool Fade(float elapsed);  // false: it has faded out
  bool LivesOn(bool visible);
  void PingPong();
  void Flicker();
  void Show(const FloatColor& colour);

  FloatColor _colourset, _flickercolour;
  Vec3 _gravityset, _rotate;
  float _fadein = 0, _fadeout = 0, _fadeoutdelay = 0, _pingponggravity = 0, _flicker = 0;
  bool _deltaset = false;
};
}
