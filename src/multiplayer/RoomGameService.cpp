#include "multiplayer/RoomGameService.hpp"

#include "app/utils/Extensions.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
bool RoomGameService::IsRoomFull() const {
  return relay.InRoom() && relay.CurrentRoom()->players.size() == services::RelayRoom::MostPlayers;
}
bool RoomGameService::IsReadyToStart() const {
  return IsRoomFull() && std::ranges::all_of(relay.CurrentRoom()->players, [](auto& player) {
           const auto ready = player.properties.find(ReadyToStartKey);
           return ready != player.properties.end() && *ready == true;
         });
}
std::optional<MultiplayerProfileDataContainer> RoomGameService::OpponentProfile() const {
  const auto* room = relay.CurrentRoom();
  if (!room) return {};
  for (auto& player : room->players) {
    const auto profile = player.properties.find(ProfileKey);
    if (player.number == room->me || profile == player.properties.end() || !profile->is_string()) continue;
    MultiplayerProfileDataContainer read;
    FromText(profile->get_ref<const std::string&>(), read);
    return read;
  }
  return {};
}

void RoomGameService::SetCurrentPlayerIsReadyToStart(bool ready) {
  relay.SetPlayerProperties({{ReadyToStartKey, ready}});
}
// FIXME: name, portrait and social account come with the profile.
MultiplayerProfileDataContainer RoomGameService::OwnProfile() {
  return {.Profile = {.name = "Player"},
          .Progress = {.Level = LevelManager::level(),
                       .XpCurrent = LevelManager::awardedXP(),
                       .XpMax = LevelManager::xpThreshold()}};
}
void RoomGameService::RefreshPayerProperties() {
  relay.SetPlayerProperties({{ProfileKey, Extensions::ToJson(OwnProfile())}});
}
void RoomGameService::OnGameStarting() {
  SetCurrentPlayerIsReadyToStart(false);
  relay.SetRoomVisible(false);
}
// FIXME: links and the phone's share sheet come with the attribution service.
void RoomGameService::SendInvite(const std::string&, std::function<void(const std::string& error)> answer) {
  answer("Invitations can't be sent yet.");
}
}
