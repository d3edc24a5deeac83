#pragma once
#include <string>
#include <string_view>

#include "base/namespace.hpp"

namespace engine {
// Clips by name, played at once. Without a sound device the game plays on silently.
class Sound {
 public:
  static float Volume();  // of everything, 0 to 1
  static void SetVolume(float volume);
  static int Playing();  // how many clips sound right now

  // Seconds that the clip lasts at its own pitch; 0 when there is none of that name.
  static double Length(std::string_view clip);
  static void Play(std::string_view clip, float volume = 1, float pitch = 1);
};

// Plays again and again for as long as it lives.
class LoopedSound {
 public:
  explicit LoopedSound(std::string_view clip, float volume = 1);
  ~LoopedSound();
  LoopedSound(const LoopedSound&) = delete;
  void SetVolume(float volume);

 private:
  int voice;  // below 0: silent
};
}
