#pragma once
#include "core/rules/GameBoard.hpp"
#include "multiplayer/RoomGameService.hpp"
#include "progression/profile/PlayerProfileAvatarPanel.hpp"
#include "ui/widgets/ProgressBar.hpp"

namespace cribbage {
// A player's picture, name and level.
class ProfileInfoWidgetController : public Component {
 public:
  void UpdateWidget(const MultiplayerProfileDataContainer& player);

 private:
  Ref<ProgressBar> levelProgressBar;
  Ref<Label> levelLabel, nameLabel;
  Ref<PlayerProfileAvatarPanel> avatarPanel;
  FIELDS(Component, Optional(levelProgressBar), Optional(levelLabel), nameLabel, Optional(avatarPanel))
};

// What becomes of a player of an online game, on his portrait: awaited, absent, host, done.
class ProfileInfoWidgetMultiplayerStateController : public Component {
 public:
  bool IsLocalPlayer() const { return isLocalPlayer; }

 private:
  void Created() override;
  void ShowPeer();
  void OnMove(const GameBoard& board, const Move* move);
  void SetOverlay(const Ref<Object>& overlay, bool on);

  bool isLocalPlayer = false;
  Ref<Object> hostMark, actionDoneMark, reconnectingOverlay, waitingOverlay, avatarPanel;
  FIELDS(Component, isLocalPlayer, hostMark, actionDoneMark, reconnectingOverlay, waitingOverlay, avatarPanel)
  GameStage lastStage = GameStage::Initial;
};
}
