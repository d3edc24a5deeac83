#include "ui/particles/EffectOrder.hpp"

#include "engine/time.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
REGISTER(ParticleMoveToPosition)
REGISTER(SetParticleOrder)
REGISTER(BringParticleToFront)
REGISTER(SortParticlesBehindParent)
REGISTER(SortingLayers)

void ParticleMoveToPosition::FirstFrame() {
  if (Target) destPosition = Target->Position();
}
void ParticleMoveToPosition::Frame() {
  auto* system = Owner().Get<engine::Particles>();
  if (!system) return;
  constexpr float kThere = .1f;
  const Vec goal = Owner().ToLocal(destPosition) - Owner().Size() * .5f;
  const float part = std::clamp(float(engine::TheClock().Delta()) * speed, 0.f, 1.f);
  for (auto& particle : system->Live())
    if ((goal - particle.at).Length() > kThere && particle.life - particle.age < delay)
      particle.at = particle.at + (goal - particle.at) * part;
}

// What has an order of its own needs a canvas of its own.
static Canvas& OwnCanvas(Object& object) {
  auto* canvas = object.Get<Canvas>();
  if (canvas) return *canvas;
  const auto* around = object.GetInParents<Canvas>();
  auto& own = object.Add<Canvas>();
  own.overrides = true;
  if (around) own.layer = around->layer;
  return own;
}

void SetParticleOrder::Enabled() {
  if (setOnEnabled) SetOrder();
}
void SetParticleOrder::SetOrder() {
  OwnCanvas(targetParticleSystem->Owner()).order = LayerOrderTracker::NextOrderInLayer();
}
void SetParticleOrder::PlayParticle() { targetParticleSystem->Play(); }

void BringParticleToFront::FirstFrame() { OwnCanvas(Owner()).order = LayerOrderTracker::NextOrderInLayer(); }

void SortParticlesBehindParent::FirstFrame() {
  const auto* image = Owner().GetInParents<Picture>();
  const auto* canvas = image ? image->Owner().GetInParents<Canvas>() : nullptr;
  if (!canvas) return;
  auto& own = OwnCanvas(Owner());
  own.layer = canvas->layer;
  own.order = canvas->order - 1;
}

void SortingLayers::Frame() {
  if (Owner().Get<Picture>()) OwnCanvas(Owner()).order = sortingOrder;
}
}
