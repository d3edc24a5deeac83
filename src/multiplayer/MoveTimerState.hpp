#pragma once
#include "base/archive.hpp"
#include "engine/time.hpp"

namespace cribbage {
// A running move timer, as it is also sent to a peer who comes back. It ends by UTC, the same moment on both devices.
struct MoveTimerState {
  static constexpr int BothPlayers = -1;
  bool IsActive = false;
  bool IsVisible = false;  // to the players
  int PlayerId = BothPlayers;
  engine::Utc Start{};
  double DurationSeconds = 0;

  static MoveTimerState CreateTimer(bool isVisible, double duration, int playerId);
  MoveTimerState WithPlayer(int newPlayerId) const;
  MoveTimerState VisibleProlongedBy(double duration) const;
  double RemainingDuration() const;  // seconds; below 0 once it has run out
  void Fields(Archive& a);
};
}
