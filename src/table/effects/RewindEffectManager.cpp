#include "table/effects/RewindEffectManager.hpp"

#include "base/log.hpp"
#include "base/random.hpp"
#include "engine/painter.hpp"
#include "engine/template.hpp"
#include "engine/time.hpp"

namespace cribbage {
REGISTER(PostProcessingEffect)
REGISTER(RewindDistort)
REGISTER(RewindEffectManager)

void RewindDistort::Frame() {
  strength = Rng().Range(intensityMin, intensityMax);
  scrolled = std::fmod(scrolled + scrollSpeed * float(engine::TheClock().Delta()), 1.f);
}
void RewindDistort::Draw(engine::Painter& painter, engine::Vec) { painter.Distort(strength, scrolled); }

void RewindEffectManager::StartRewind() {
  if (!sharedManager) return LogError("RewindEffectManager: no manager in scene");
  sharedManager->Show(true);
}
void RewindEffectManager::EndRewind() {
  if (!sharedManager) return LogError("RewindEffectManager: no manager in scene");
  sharedManager->Show(false);
}

void RewindEffectManager::Enabled() {
  if (sharedManager && sharedManager.Get() != this) return Owner().Destroy();
  sharedManager = this;
  EndRewind();
}
void RewindEffectManager::Disabled() {
  sound.reset();
  if (sharedManager.Get() == this) sharedManager = {};
}

void RewindEffectManager::Show(bool on) {
  sound = on ? std::make_unique<engine::LoopedSound>("rewind", .5f) : nullptr;
  if (on) behavior->surface = profile;
  behavior->SetEnabled(on);
  for (auto& effect : effects)
    if (effect) effect->SetEnabled(on);
}
}
