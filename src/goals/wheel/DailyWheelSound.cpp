#include "goals/wheel/DailyWheelSound.hpp"

#include "ads/AdManager.hpp"
#include "app/NotificationManager.hpp"
#include "app/SoundManager.hpp"
#include "engine/only_while.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(DailyWheelSound)

void DailyWheelSound::Created() {
  shown = this;
  NotificationManager::AddObserver(this, AdManager::RewardedVideoDisplayed, [] { FadeMelodySound(0, timeFade); });
  NotificationManager::AddObserver(this, AdManager::RewardedVideoDismissed,
                                   [] { FadeMelodySound(maxMelodyVolume, timeFade); });
}
void DailyWheelSound::SetVolume(float to) {
  volume = to;
  if (mainMelodySource) mainMelodySource->SetVolume(volume);
}
void DailyWheelSound::FadeMelodySound(float level, double duration, std::function<void()> callback) {
  if (!shown) return;
  engine::StopTweens(*shown);
  const auto move = [self = shown.Get(), from = shown->volume, level](float part) {
    self->SetVolume(from + (level - from) * part);
  };
  auto fade = engine::Animate(*shown, duration, move).RealTime();
  if (callback) fade.Then(std::move(callback));
}

void DailyWheelSound::PlaySound(const char* name, std::function<void()> callback) {
  SoundManager::PlaySound(name, std::move(callback));
}
void DailyWheelSound::PlayWheelAppearSound() {
  if (!shown) return;
  PlaySound("wheel_appear", engine::OnlyWhile(*shown, [self = shown.Get()] {
              self->mainMelodySource = std::make_unique<engine::LoopedSound>("wheel", 0.f);
              FadeMelodySound(maxMelodyVolume, timeFade);
            }));
}
void DailyWheelSound::PlayWheelRewardMelody() {
  PlaySound("wheel_reward_melody");
  FadeMelodySound(0, timeFade);
}
void DailyWheelSound::PlayRewardCollectSound(int spins) {
  PlaySound(spins == 1 ? "reward_collect_1" : spins == 2 ? "reward_collect_2" : "reward_collect_3");
}
}
