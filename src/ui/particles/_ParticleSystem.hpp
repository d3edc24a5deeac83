#pragma once
#include "ui/Curve.hpp"
#include "ui/Widgets.hpp"
#include "ui/graphics/Mesh.hpp"

namespace cribbage {
class _Particle;

// What a particle takes along when it is made. Times are in fixed steps, speeds and rates per second; y goes up.
struct ParticleSettings {
  FloatColor _ParticleColour;
  bool _RandomAlpha = false;
  float _Speed = 0;
  bool _RandomSpeed = false;
  Vec3 _Delta;  // direction; none: another one for every life
  float _Throttle = 0;
  Vec3 _Gravity;
  bool _RandomGravity = false;
  float _PingPongGravity = 0;
  bool _UseFullView = false;  // anywhere in the emitter, instead of around its parent
  Vec _AreaOfFx;
  float _SpriteResizer = 0, _SpriteResizerMax = 0;
  float _Flicker = 0;
  Vec3 _Rotate;
  bool _RandomRotate = false;
  int _PopPop = 0;  // above 0: groups of so many and one start at one place
  float _RandomStart = 0;
  bool _ColourMixer = false, _LockRed = false, _LockGreen = false, _LockBlue = false;
  bool _NoRed = false, _NoGreen = false, _NoBlue = false;
  float _Desaturate = 0;
  bool _RandomDesaturate = false;
  bool _Burst = false;  // one life only
  float _FadeIn = 0, _FadeOutDelay = 0, _FadeOut = 0;
  bool _RandomFade = false;
  float _Life = 0;
  bool _RandomLife = false;
};

// An effect made of ordinary pictures that move by themselves; they live as long as this is enabled.
class _ParticleSystem : public Component, public ParticleSettings {
 public:
  engine::View _ParticleObject{"UiParticle"};
  Ref<Object> _AltParticleParent;
  std::vector<engine::Art> _ParticleSprite;
  int _MaxParticles = 0;
  FIELDS(Component, _ParticleObject, Optional(_AltParticleParent), _ParticleSprite, _MaxParticles, _ParticleColour,
         _RandomAlpha, _Speed, _RandomSpeed, _Delta, _Throttle, _Gravity, _RandomGravity, _PingPongGravity,
         _UseFullView, _AreaOfFx, _SpriteResizer, _SpriteResizerMax, _Flicker, _Rotate, _RandomRotate, _PopPop,
         _RandomStart, _ColourMixer, _LockRed, _LockGreen, _LockBlue, _NoRed, _NoGreen, _NoBlue, _Desaturate,
         _RandomDesaturate, _Burst, _FadeIn, _FadeOutDelay, _FadeOut, _RandomFade, _Life, _RandomLife)

  void StartParticles();
  void SpawnParticle(int _total);
  void DestroyParticles();
  void PopPopCounter();  // the next life of a group
  int FlipFlop() const;  // -1 or 1
  Vec _Origin, _View;
  const std::vector<Ref<_Particle>>& Party() const { return _PartyList; }

 private:
  void Enabled() override { StartParticles(); }
  void Disabled() override { DestroyParticles(); }
  Vec GetNewOrigin();
  int _poppop_counter = 0;
  std::vector<Ref<_Particle>> _PartyList;
};
}
