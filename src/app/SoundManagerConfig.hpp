#pragma once
#include <string>
#include <vector>

#include "app/assets/Asset.hpp"
#include "base/archive.hpp"

namespace cribbage {
struct SoundManagerClipInfo {
  std::string audioClip;
  float volume = 1, pitch = 1, pitchVariation = 0;  // the variation is the whole width around the pitch
  float playPitch() const;
  void Fields(Archive& a);
};
struct SoundManagerEntry {
  std::string identifier;
  std::vector<SoundManagerClipInfo> clips = {{}};  // one of them is played
  void AddClip() { clips.emplace_back(); }
  void RemoveLastClip() {
    if (clips.size() > 1) clips.pop_back();
  }
  void Fields(Archive& a) { a("identifier", identifier), a("clips", clips); }
};
// What the names of sounds stand for.
struct SoundManagerConfig : Asset {
  bool debugMode = false;
  std::vector<SoundManagerEntry> soundConfiguration;
  void AddSound() { soundConfiguration.emplace_back(); }
  void Sort();
  void Fields(Archive& a) { a("debugMode", debugMode), a("soundConfiguration", soundConfiguration); }
};
}
