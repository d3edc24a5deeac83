/*
 * Holds the player's profile as last known and offers the calls that change or refresh it. The
 * document inside stays raw JSON until GetPlayerData turns it into the game's own type.
 */
#pragma once
#include "cloud/sdk/IAPIClient.hpp"

namespace cribbage {
namespace ZentoCloudSDK {
struct PlayerProfileBase {
  std::string PlayerName;
  void Fields(Archive& a) { a("playerName", PlayerName); }
};
struct PlayerProfile : PlayerProfileBase {
  Json SerializedPlayerData;
  // The base's fields go into the same object, so name and document lie side by side.
  void Fields(Archive& a) { PlayerProfileBase::Fields(a), a("playerData", SerializedPlayerData); }
  // Nothing when there is no document yet; a document that doesn't fit T throws JsonError instead,
  // so callers have to expect both.
  template <class T>
  std::optional<T> GetPlayerData() const {
    if (SerializedPlayerData.is_null()) return {};
    return JsonExtensions::FromValue<T>(SerializedPlayerData);
  }
};
}

// A name and a free document for each player.
class PlayerDataService : public engine::RoutineOwner {
 public:
  explicit PlayerDataService(IAPIClient& client) : client(client) {}
  std::optional<ZentoCloudSDK::PlayerProfile> PlayerProfile;  // since the last login or fetch
  void UpdatePlayerData(ZentoCloudSDK::PlayerProfile profile) { PlayerProfile = std::move(profile); }

  engine::Task<APIResponse<BasicSuccessResponse>> SetPlayerName(std::string name);
  engine::Task<APIResponse<ZentoCloudSDK::PlayerProfileBase>> FetchPlayerName();
  engine::Task<APIResponse<ZentoCloudSDK::PlayerProfile>> FetchPlayerData();

 private:
  // Not owned; it must outlive the service and its running calls.
  IAPIClient& client;
};
}
