#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
class GameBoard;

// After a won game its lead is counted into the player's tournament.
class LeaderboardGameOverAnimationPanel : public Component {
 public:
  static void ShowLeaderboardAnimation(const GameBoard& board, Object& parent);

  Ref<Label> playerScore, opponentScore, currentLeaderboardCount, leaderboardGameResultScore;
  FIELDS(Component, playerScore, opponentScore, currentLeaderboardCount, leaderboardGameResultScore,
         &LeaderboardGameOverAnimationPanel::StartAnimationScoreAdd, &LeaderboardGameOverAnimationPanel::Dismiss)
  void StartAnimationScoreAdd();
  void Dismiss() { Owner().Destroy(); }

 protected:
  void Sample() override { currentScore = 239, addscore = 33; }

 private:
  void InitData(const GameBoard& board);
  int currentScore = 0, addscore = 0;
};
}
