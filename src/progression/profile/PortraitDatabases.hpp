#pragma once
#include "app/assets/Asset.hpp"
#include "app/records/PlayerPortrait.hpp"

namespace cribbage {
ENUMERATION(LockType, Unlocked, InventoryItem)
ENUMERATION(SpriteOverrideEnum, None, FacebookAvatar)

// When an avatar or a frame may be chosen.
struct UnlockableMetadata {
  cribbage::LockType LockType{};
  std::string LockData;  // the item that has to be owned
  bool IsUnlocked() const;
  bool IsLocked() const { return !IsUnlocked(); }
  void Fields(Archive& a);
};

struct AvatarDefinition {
  cribbage::AvatarId AvatarId{};
  std::string DefaultSprite;
  SpriteOverrideEnum SpriteOverrideType{};  // FacebookAvatar: the player's own picture, once it is there
  UnlockableMetadata Unlockable;
  auto Id() const { return AvatarId; }
  void Fields(Archive& a);
};
struct FrameDefinition {
  cribbage::FrameId FrameId{};
  std::string Sprite;
  UnlockableMetadata Unlockable;
  auto Id() const { return FrameId; }
  void Fields(Archive& a);
};

// All that a portrait can be made of, one definition for each member.
template <class Definition>
class PortraitDatabase : public Asset {
 public:
  const std::vector<Definition>& All() const { return _definitions; }
  std::vector<Definition> Unlocked() const;
  const Definition& Get(decltype(Definition().Id()) id) const;
  void Fields(Archive& a);

 private:
  std::vector<Definition> _definitions;
};

struct AvatarDatabase : PortraitDatabase<AvatarDefinition> {
  const std::vector<AvatarDefinition>& AllAvatars() const { return All(); }
  std::vector<AvatarDefinition> UnlockedAvatars() const { return Unlocked(); }
  const AvatarDefinition& GetAvatar(AvatarId id) const { return Get(id); }
};
struct FrameDatabase : PortraitDatabase<FrameDefinition> {
  const std::vector<FrameDefinition>& AllFrames() const { return All(); }
  std::vector<FrameDefinition> UnlockedFrames() const { return Unlocked(); }
  const FrameDefinition& GetFrame(FrameId id) const { return Get(id); }
};
}
