#include "multiplayer/RoomGameService.hpp"

#include "analytics/AppsFlyerUserInviteManager.hpp"
#include "app/utils/Extensions.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "progression/LevelManager.hpp"
#include "services/social/share.hpp"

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
// FIXME: the portrait comes with the profile.
MultiplayerProfileDataContainer RoomGameService::OwnProfile() {
  const auto& account = PlayFabManager::PlayerProfile();
  const bool isNamed = account && !account->DisplayName.empty();
  return {.Profile = {.name = isNamed ? account->DisplayName : "Player"},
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
static engine::Task<> Share(std::string invitation, std::function<void(const std::string&)> answer) {
  co_await services::ShareText(invitation, "Kelvale");
  answer("");
}
void RoomGameService::SendInvite(const std::string& roomID, std::function<void(const std::string& error)> answer) {
  const Json& sharing = *PlayFabManager::TitleData().socialSharingData;
  const auto textOf = [&](const char* name) -> std::string {
    return sharing.is_object() ? sharing.value(name, "") : "";
  };
  auto parameters = sharing.is_object() ? sharing.value("friendlyGamesBaseInviteParameters", Json::object()) : Json();
  parameters["deep_link_value"] = DeepLinkValue;
  parameters[DeepLinkRoomIDKey] = roomID;
  const auto share = [answer, roomID, format = textOf("friendlyGamesInviteFormatString")](const std::string& link) {
    Share(FormatText(format, {roomID, link}), answer).Forget();
  };
  AppsFlyerUserInviteManager::GenerateInviteLink(textOf("appsflyerLinkTemplateId"), parameters, share, answer);
}
}
