#pragma once
#include "app/Service.hpp"

namespace engine {
class Object;
}
namespace cribbage {
class GameBoard;

// FIXME: no tournaments yet.
class TournamentManager : public ReadyService {
 public:
  static bool TurnamentEnabled() { return false; }
  static bool IsJoinedToTournament() { return false; }
  static int LastAddedScoreInTournmanet() { return 0; }
};
struct LeaderboardGameOverAnimationPanel {
  static void ShowLeaderboardAnimation(GameBoard&, engine::Object&) {}
};
struct LeaderboardInfoDialog {
  static bool IsShown() { return false; }
};
}
