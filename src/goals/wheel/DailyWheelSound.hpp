#pragma once
#include <functional>
#include <memory>

#include "engine/sound.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The sounds of the wheel, and its quiet melody, which rests while a video plays.
class DailyWheelSound : public Component {
 public:
  static constexpr float maxMelodyVolume = .5f;
  static constexpr double timeFade = .5;
  static void FadeMelodySound(float level, double duration, std::function<void()> callback = {});
  static void PlaySound(const char* name, std::function<void()> callback = {});

  static void PlayWheelAppearSound();  // the melody follows
  static void PlayWheelRewardMelody();
  static void PlayWheelSpinTickSound() { PlaySound("wheel_spin_tick"); }
  static void PlayRewardClearedSound() { PlaySound("reward_cleared"); }
  static void PlayRewardClearedJackpotSound() { PlaySound("reward_cleared_jackpot"); }
  static void PlayRewardFlyEffectSound() { PlaySound("reward_fly_effect"); }
  static void PlayCollectSizeIncrementSound() { PlaySound("collect_size_increment"); }
  static void PlayRewardCollectSound(int spins);

 protected:
  void Created() override;

 private:
  void SetVolume(float to);
  static inline Ref<DailyWheelSound> shown;
  std::unique_ptr<engine::LoopedSound> mainMelodySource;
  float volume = 0;
};
}
