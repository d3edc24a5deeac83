#pragma once
#include "app/records/OnClientLoginResult.hpp"

namespace cribbage {
// The exchange with the account: all of it at a login, what changed every two minutes or when somebody asks.
struct PlayFabSync {
  using Done = std::function<void()>;
  static constexpr double SyncTime = 120;
  static void Sync(Done handler = {});  // before the login too: then soon after it
  static Json CompressedSessions();

  static void UpdateUserData(Done handler);  // loads everything again
  static void StartLoadUserData(Done handler);
  static void GetPlayerTags(PlayFabHandler<GetPlayerTagsResult> handler);
  static bool HasPlayerTag(const std::string& tagName);
  static void GetPlayerEvents(Done handler);
  static int clientVersion();
};
}
