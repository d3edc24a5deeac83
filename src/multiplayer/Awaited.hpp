#pragma once
#include <string>
#include <string_view>

namespace cribbage {
// FIXME: goes when the analytics and the account bring these.
struct OnlineEvents {
  static void LogPrivateRoomsConfig(bool, bool) {}
  static void LogPrivateRoomsFriendInvited(std::string_view) {}
  static void LogPrivateRoomsRematched(bool) {}
  static void LogMatchmakingOutcome(bool, std::string_view) {}
  static void LogExtendedMatchmakingOutcome(std::string_view, std::string_view, double) {}
};
struct OnlineAccount {
  static inline std::string SessionTicket, PlayFabId, DefaultTitleId;
};
}
