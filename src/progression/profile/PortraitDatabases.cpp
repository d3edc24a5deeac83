#include "progression/profile/PortraitDatabases.hpp"

#include "app/assets/GameAssetData.hpp"
#include "backend/PlayFabDataStore.hpp"

namespace cribbage {
REGISTER_ASSET(AssetTypeConfig::AvatarDatabase, AvatarDatabase)
REGISTER_ASSET(AssetTypeConfig::FrameDatabase, FrameDatabase)

void UnlockableMetadata::Fields(Archive& a) { a("LockType", LockType), a("LockData", LockData); }
bool UnlockableMetadata::IsUnlocked() const {
  switch (LockType) {
    case LockType::Unlocked: return true;
    case LockType::InventoryItem: return PlayFabDataStore::InventoryItemForId(LockData) != nullptr;
  }
  throw std::invalid_argument(fmt::format("no such lock: {}", int(LockType)));
}
void AvatarDefinition::Fields(Archive& a) {
  a("AvatarId", AvatarId), a("DefaultSprite", DefaultSprite), a("SpriteOverrideType", SpriteOverrideType);
  a("Unlockable", Unlockable);
}
void FrameDefinition::Fields(Archive& a) { a("FrameId", FrameId), a("Sprite", Sprite), a("Unlockable", Unlockable); }

template <class Definition>
std::vector<Definition> PortraitDatabase<Definition>::Unlocked() const {
  std::vector<Definition> unlocked;
  for (auto& definition : _definitions)
    if (definition.Unlockable.IsUnlocked()) unlocked.push_back(definition);
  return unlocked;
}
template <class Definition>
const Definition& PortraitDatabase<Definition>::Get(decltype(Definition().Id()) id) const {
  for (auto& definition : _definitions)
    if (definition.Id() == id) return definition;
  static const Definition none{};
  return _definitions.empty() ? none : _definitions.front();
}
template <class Definition>
void PortraitDatabase<Definition>::Fields(Archive& a) {
  a("_definitions", _definitions);
}
template class PortraitDatabase<AvatarDefinition>;
template class PortraitDatabase<FrameDefinition>;
}
