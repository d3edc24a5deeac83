#pragma once
#include "app/records/PlayerPortrait.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A player's picture in its frame.
class PlayerProfileAvatarPanel : public Component {
 public:
  // Whoever has logged in with the network may show his picture there.
  void SetAvatarData(const PlayerPortrait& playerPortrait, const std::string& facebookId);
  void ShowCurrentPlayer();

  Ref<Picture> avatarImage, frameImage;
  FIELDS(Component, avatarImage, Optional(frameImage))

 private:
  std::string awaited;  // whose picture may still come
};
}
