#pragma once
#include "base/archive.hpp"
#include "engine/time.hpp"

namespace cribbage {
// A running move timer, as it is also sent to a peer who comes back: by UTC, so that it ends in the same moment on both
// devices. Here no clock that is set changes the time for a move.
struct MoveTimerState {
  static constexpr int BothPlayers = -1;
  bool IsActive = false;
  bool IsVisible = false;  // to the players
  int PlayerId = BothPlayers;
  double Start = 0;  // seconds, as SinceStart() tells them
  double DurationSeconds = 0;

  static MoveTimerState CreateTimer(bool isVisible, double duration, int playerId);
  MoveTimerState WithPlayer(int newPlayerId) const;
  MoveTimerState VisibleProlongedBy(double duration) const;
  double RemainingDuration() const;  // seconds; below 0 once it has run out
  void Fields(Archive& a);
};
}
