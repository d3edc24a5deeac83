#pragma once
#include "app/NotificationName.hpp"

namespace cribbage {
struct MultiplayerNotifications {
  static constexpr NotificationName FriendlyGamesLobbyButtonPressed{"FriendlyGamesLobbyButtonPressed"};
  static constexpr NotificationName FriendlyGameStarted{"FriendlyGameStarted"};
  static constexpr NotificationName FriendlyGamesMatchmakingFailed{"FriendlyGamesMatchmakingFailed"};  // data: why
  // Data: true when the local player has come there, false for the peer.
  static constexpr NotificationName GameSummaryScreenReached{"MultiplayerGameSummaryScreenReached"};
};
}
