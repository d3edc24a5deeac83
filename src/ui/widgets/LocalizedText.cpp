#include "ui/widgets/LocalizedText.hpp"

namespace cribbage {
REGISTER(LocalizationManager)
REGISTER(LocalizedText)
REGISTER(LocalizedImage)
REGISTER(LocalizedSpriteRenderer)

void LocalizedPart::SetKey(const std::string& newKey) {
  if (std::exchange(key, newKey) != newKey) Localize();
}
void LocalizedPart::Enabled() {
  subscription = LocalizationManager::OnLocaleChanged().Subscribe([this] { Localize(); });
  Localize();
}

void LocalizedText::Enabled() {
  if (!textMesh) textMesh = Owner().Get<Label>();
  if (key.empty() && textMesh) key = textMesh->text;
  LocalizedPart::Enabled();
}
void LocalizedText::Localize() {
  if (textMesh) textMesh->text = LocalizationManager::GetLocalizedString(key);
}

void LocalizedImage::Localize() {
  auto* picture = Owner().Get<Picture>();
  if (const auto asset = LocalizationManager::GetLocalizedAsset(key); picture && !asset.empty())
    picture->art.name = asset;
}
}
