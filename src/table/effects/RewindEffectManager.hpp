#pragma once
#include "engine/sound.hpp"
#include "engine/widgets.hpp"

namespace cribbage {
// An effect over the whole picture.
class PostProcessingEffect : public engine::Component {};

// The picture trembles in waves, as on an old tape that runs backwards.
class RewindDistort : public PostProcessingEffect {
 public:
  float intensityMin = 3, intensityMax = 9, scrollSpeed = 1.6f;  // units to each side; waves a second
  FIELDS(PostProcessingEffect, intensityMin, intensityMax, scrollSpeed)
  void Draw(engine::Painter& painter, engine::Vec size) override;

 private:
  void Frame() override;
  float strength = 0, scrolled = 0;
};

// Shown while an undo takes the table back. The scene has one.
class RewindEffectManager : public engine::Component {
 public:
  static void StartRewind();
  static void EndRewind();
  FIELDS(Component, behavior, profile, effects)

 private:
  friend class Rewind;
  void Enabled() override;
  void Disabled() override;
  void Show(bool on);
  engine::Ref<engine::Panel> behavior;  // tints the picture with the profile
  const engine::Surface* profile = nullptr;
  std::vector<engine::Ref<PostProcessingEffect>> effects;
  std::unique_ptr<engine::LoopedSound> sound;
  static inline engine::Ref<RewindEffectManager> sharedManager;
};

// Lasts as long as the routine that holds it.
class Rewind {
 public:
  Rewind() { RewindEffectManager::StartRewind(); }
  ~Rewind() {
    if (RewindEffectManager::sharedManager) RewindEffectManager::EndRewind();
  }
  Rewind(const Rewind&) = delete;
};
}
