#pragma once
#include "engine/particles.hpp"
#include "ui/Widgets.hpp"

// Small parts for particle effects: where they fly to, and what they are drawn before.
namespace cribbage {
// Pulls the particles of its object to a target while they end.
class ParticleMoveToPosition : public Component {
 public:
  Ref<Object> Target;
  float speed = 2, delay = 0;  // parts of the way a second; from so many seconds before their end
  FIELDS(Component, Optional(Target), speed, delay)
  void SetTargetTransform(Object& transformTarget) { Target = transformTarget; }  // seen in the first frame only

 private:
  void FirstFrame() override;
  void Frame() override;
  Vec destPosition;  // on the screen
};

// Lifts an effect above all canvases opened before.
class SetParticleOrder : public Component {
 public:
  Ref<engine::Particles> targetParticleSystem;
  bool setOnEnabled = false;
  FIELDS(Component, targetParticleSystem, setOnEnabled, &SetParticleOrder::SetOrder, &SetParticleOrder::PlayParticle)
  void SetOrder();
  void PlayParticle();

 private:
  void Enabled() override;
};
class BringParticleToFront : public Component {
  void FirstFrame() override;
};

// Puts the effect of its object just behind the canvas that shows it.
class SortParticlesBehindParent : public Component {
  void FirstFrame() override;
};

class SortingLayers : public Component {
 public:
  int sortingOrder = 0;
  FIELDS(Component, sortingOrder)

 private:
  void Frame() override;
};
}
