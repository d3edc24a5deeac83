#pragma once
#include "progression/profile/PlayerProfileAvatarPanel.hpp"

namespace cribbage {
// Who sits at the table, wherever he is shown there: the player with his portrait where the profile is served for the
// table, else as a fox; the opponent as the animal of his league, or with his portrait when he plays online.
class PlayerProfilePanelInGameController : public Component {
 public:
  void ShowPlayer(bool isPlayer);

  bool isPlayer = true;
  Ref<Picture> animal;
  Ref<PlayerProfileAvatarPanel> avatarPanel;
  Ref<Label> playerName;
  FIELDS(Component, isPlayer, animal, avatarPanel, Optional(playerName))

 private:
  void FirstFrame() override;
  bool ShowPortrait();  // false: there is none
  bool ShowOwnPortrait(bool isOnline);
  bool ShowOpponentPortrait();
};
}
