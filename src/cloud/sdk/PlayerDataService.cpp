/*
 * Sends the name and data calls of a player and keeps the local profile in step with the replies.
 * The local copy changes only after a reply with a result.
 */
#include "cloud/sdk/PlayerDataService.hpp"

namespace cribbage {
static const std::string PlayerDataPath = "v1/player-data/";

engine::Task<APIResponse<BasicSuccessResponse>> PlayerDataService::SetPlayerName(std::string name) {
  const ZentoCloudSDK::PlayerProfileBase request{name};
  auto reply = co_await client.SendRequest<BasicSuccessResponse>(PlayerDataPath + "setName", request, false);
  // Without a profile there is nothing to rename; none is made up from the name alone.
  if (reply.Result && PlayerProfile) PlayerProfile->PlayerName = name;
  co_return reply;
}
engine::Task<APIResponse<ZentoCloudSDK::PlayerProfileBase>> PlayerDataService::FetchPlayerName() {
  // The call has no parameters, so a null JSON value stands in for the request.
  auto reply = co_await client.SendRequest<ZentoCloudSDK::PlayerProfileBase>(PlayerDataPath + "getName", Json(), false);
  if (reply.Result && PlayerProfile) PlayerProfile->PlayerName = reply.Result->PlayerName;
  co_return reply;
}
engine::Task<APIResponse<ZentoCloudSDK::PlayerProfile>> PlayerDataService::FetchPlayerData() {
  auto reply = co_await client.SendRequest<ZentoCloudSDK::PlayerProfile>(PlayerDataPath + "getData", Json(), false);
  // Replaces the whole profile, name and document, and creates it if there was none.
  if (reply.Result) PlayerProfile = reply.Result;
  co_return reply;
}
}
