#include "progression/profile/PlayerProfileAvatarPanel.hpp"

#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/social/FacebookAvatarManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
REGISTER(PlayerProfileAvatarPanel)

void PlayerProfileAvatarPanel::SetAvatarData(const PlayerPortrait& playerPortrait, const std::string& facebookId) {
  const auto& avatar = PlayerProfileManager::AvatarDatabase().GetAvatar(playerPortrait.AvatarId);
  avatarImage->art.name = avatar.DefaultSprite;
  avatarImage->photo = {};
  if (frameImage) frameImage->art.name = PlayerProfileManager::FrameDatabase().GetFrame(playerPortrait.FrameId).Sprite;
  awaited = avatar.SpriteOverrideType == SpriteOverrideEnum::FacebookAvatar ? facebookId : "";
  if (awaited.empty()) return;
  Facebook::FacebookAvatarManager::Instance().LoadAvatar_128(
      facebookId, [self = Ref(*this)](const engine::Photo& picture, const std::string& userID) {
        if (picture && self && self->awaited == userID) self->avatarImage->photo = picture;
      });
}
void PlayerProfileAvatarPanel::ShowCurrentPlayer() {
  SetAvatarData(PlayerProfileManager::CurrentPlayerProfile().Portrait(), FacebookManager::CurrentUser().id);
}
}
