#include "ui/widgets/Oddments.hpp"

#include "app/SoundManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "ui/widgets/CoinRewardLabel.hpp"

namespace cribbage {
REGISTER(MirrorTextField)
REGISTER(CoinRewardLabel)
REGISTER(BundleVersionLabel)
REGISTER(PlaySoundOnAwake)
REGISTER(Pinger)
REGISTER(PingManager)
REGISTER(WebGLOnly)
REGISTER(HoverBehavior)

void MirrorTextField::Frame() {
  auto* self = Owner().Get<Label>();
  if (self && Target && self->text != Target->text) self->text = Target->text;
}
void BundleVersionLabel::FirstFrame() {
  Owner().Get<Label>()->text = versionPrefixText + SystemInfoManager::BundleVersion();
}
void PlaySoundOnAwake::Enabled() { SoundManager::PlaySound(soundName); }

void PingManager::Created() {
  for (auto& child : Owner().Children())
    if (auto* pinger = child->Get<Pinger>(); pinger && !child->ActiveSelf() && !pinger->hasInitialized)
      child->SetActive(true);
}
}
