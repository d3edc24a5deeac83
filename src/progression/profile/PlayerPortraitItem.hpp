#pragma once
#include "progression/profile/PlayerProfileAvatarPanel.hpp"

namespace cribbage {
struct AvatarDefinition;
struct FrameDefinition;
ENUMERATION(PortraitTabType, Avatar, Frame)

// An avatar or a frame to choose. Once it was seen it is no longer new.
class PlayerPortraitItem : public Component {
 public:
  void SetupPortraitAvatarItemData(const AvatarDefinition& avatarDefinition, std::function<void(AvatarId)> action);
  void SetupPortraitFrameItemData(const FrameDefinition& frameDefinition, std::function<void(FrameId)> action);
  void ShowChosen(const PlayerPortrait& portrait);

  PortraitTabType tabType{};
  std::string ItemId;  // the name of its member
  Ref<PlayerProfileAvatarPanel> image;
  Ref<Tap> selectImageButton;
  Ref<Object> chosen;
  FIELDS(Component, tabType, image, selectImageButton, chosen)

 private:
  void Enabled() override { _isWasVisible = true; }
  void Destroyed() override;
  bool _isWasVisible = false;
};
}
