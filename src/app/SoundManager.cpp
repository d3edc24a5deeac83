#include "app/SoundManager.hpp"

#include "app/AppManager.hpp"
#include "app/Singletons.hpp"
#include "app/SoundManagerConfig.hpp"
#include "app/assets/GameAssetData.hpp"
#include "app/utils/Extensions.hpp"
#include "engine/sound.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::SoundConfig, SoundManagerConfig)

void SoundManagerClipInfo::Fields(Archive& a) {
  a("audioClip", audioClip), a("volume", volume), a("pitch", pitch), a("pitchVariation", pitchVariation);
}
float SoundManagerClipInfo::playPitch() const {
  return pitchVariation == 0 ? pitch : pitch + Rng().Range(-pitchVariation / 2, pitchVariation / 2);
}
void SoundManagerConfig::Sort() {
  std::sort(soundConfiguration.begin(), soundConfiguration.end(), [](auto& a, auto& b) {
    const int order = strcasecmp(a.identifier.c_str(), b.identifier.c_str());
    return order ? order < 0 : a.identifier < b.identifier;
  });
}

static const SoundManagerConfig* soundConfig = nullptr;

engine::Task<> SoundManager::Initialize() {
  soundConfig = AppManager::GetAssetByName<SoundManagerConfig>(AssetTypeConfig::SoundConfig);
  return engine::Finished();
}

void SoundManager::PlaySound(std::string_view identifier, std::function<void()> callback) {
  if (!soundConfig) return;  // before its start-up step there is nothing to hear
  if (soundConfig->debugMode) LogInfo("Play Clip: {}", identifier);
  if (identifier.empty()) return LogWarning("Cannot play (null) sound");
  const auto* entry = FindBy(soundConfig->soundConfiguration, &SoundManagerEntry::identifier, identifier);
  if (!entry || entry->clips.empty()) return LogError("Sound indentifier: {} not found", identifier);
  const auto& clip = entry->clips.size() > 1 ? Helpers::GetRandomValueInArray(entry->clips) : entry->clips[0];
  if (clip.audioClip.empty()) return LogError("{} has an unassigned audio clip", identifier);
  engine::Sound::Play(clip.audioClip, clip.volume, clip.playPitch());
  if (callback) CoroutineHelper::RunAfterDelay(engine::Sound::Length(clip.audioClip), std::move(callback));
}
}
