#pragma once

namespace engine {
class Object;
}
namespace cribbage {
class GameBoard;
// FIXME: no screens yet.
struct LeaderboardGameOverAnimationPanel {
  static void ShowLeaderboardAnimation(GameBoard&, engine::Object&) {}
};
}
