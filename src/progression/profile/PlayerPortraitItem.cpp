#include "progression/profile/PlayerPortraitItem.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage {
REGISTER(PlayerPortraitItem)

void PlayerPortraitItem::SetupPortraitAvatarItemData(const AvatarDefinition& avatarDefinition,
                                                     std::function<void(AvatarId)> action) {
  const auto id = avatarDefinition.AvatarId;
  ItemId = Name(id);
  image->SetAvatarData({id, {}}, FacebookManager::CurrentUser().id);
  selectImageButton->clicked = [id, action = std::move(action)] { action(id); };
}
// Around the player's own picture, as he would see it.
void PlayerPortraitItem::SetupPortraitFrameItemData(const FrameDefinition& frameDefinition,
                                                    std::function<void(FrameId)> action) {
  const auto id = frameDefinition.FrameId;
  ItemId = Name(id);
  image->SetAvatarData({PlayerProfileManager::CurrentPlayerProfile().Portrait().AvatarId, id},
                       FacebookManager::CurrentUser().id);
  selectImageButton->clicked = [id, action = std::move(action)] { action(id); };
}
void PlayerPortraitItem::ShowChosen(const PlayerPortrait& portrait) {
  chosen->SetActive(ItemId == (tabType == PortraitTabType::Avatar ? Name(portrait.AvatarId) : Name(portrait.FrameId)));
}
void PlayerPortraitItem::Destroyed() {
  if (!_isWasVisible) return;
  const auto removed = tabType == PortraitTabType::Frame ? Notifications::NEW_FRAME_ITEM_REMOVED
                                                         : Notifications::NEW_AVATAR_ITEM_REMOVED;
  NotificationManager::PostNotification(this, removed, ItemId);
}
}
