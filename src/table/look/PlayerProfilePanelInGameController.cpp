#include "table/look/PlayerProfilePanelInGameController.hpp"

#include "app/AppController.hpp"
#include "multiplayer/ConnectionManager.hpp"
#include "progression/profile/PlainName.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "table/look/Rivals.hpp"
#include "table/online/MultiplayerBehaviour.hpp"

namespace cribbage {
REGISTER(PlayerProfilePanelInGameController)

void PlayerProfilePanelInGameController::FirstFrame() {
  ShowPlayer(isPlayer);
  ConnectionManager::OnPeerConnectedToTheRoom.Add(*this, [this] { ShowPlayer(isPlayer); });
  PlayerProfileManager::ProfileUpdated.Add(*this, [this] { ShowPlayer(isPlayer); });
}
void PlayerProfilePanelInGameController::ShowPlayer(bool player) {
  isPlayer = player;
  const bool hasPortrait = ShowPortrait();
  avatarPanel->Owner().SetActive(hasPortrait);
  animal->Owner().SetActive(!hasPortrait);
  animal->art.name = isPlayer ? "fox" : RivalOf(AppController::ActiveGame());
}
bool PlayerProfilePanelInGameController::ShowPortrait() {
  const bool isOnline = engine::TheWorld().FindFirst<MultiplayerBehaviour>();
  return isPlayer ? ShowOwnPortrait(isOnline) : isOnline && ShowOpponentPortrait();
}
bool PlayerProfilePanelInGameController::ShowOwnPortrait(bool isOnline) {
  const bool isServed =
      PlayerProfileManager::HudConfig().InGameProfileScreenVariant == InGameProfileScreenVariant::GameHUD;
  if (!isServed && !isOnline) return false;
  avatarPanel->ShowCurrentPlayer();
  const auto profile = PlayerProfileManager::CurrentPlayerProfile();
  if (playerName) playerName->text = profile.IsNameDefault() ? "You" : PlainName(profile.Name());
  return true;
}
bool PlayerProfilePanelInGameController::ShowOpponentPortrait() {
  const auto opponent = ConnectionManager::RoomGameService().LastOpponentProfile();
  if (opponent) avatarPanel->SetAvatarData(opponent->Profile.portrait, opponent->FacebookId.value_or(""));
  return bool(opponent);
}
}
