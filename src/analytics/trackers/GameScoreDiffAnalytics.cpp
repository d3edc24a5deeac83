#include "analytics/trackers/GameScoreDiffAnalytics.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/GameNotificationMove.hpp"
#include "app/utils/Numbers.hpp"

namespace cribbage {
GameScoreDiffAnalytics::GameScoreDiffAnalytics() {
  NotificationManager::AddObserver(this, GameNotificationMove::MoveShown, [](const Notification& note) {
    if (const auto* move = note.Data<GameNotificationMove>()) Check(*move->gameBoard);
  });
}
void GameScoreDiffAnalytics::Check(const GameBoard& board) {
  if (!board.IsGameOver()) return;
  const int me = board.MyPlayerId();
  const int margin =
      std::max(0, board.GetCurrentScoreForPlayer(me) - board.GetCurrentScoreForPlayer(board.NextSeat(me)));
  AnalyticsManager::GP_MarginOfVictory(RoundCalculation::RoundedCalculation(margin, 5));
}
}
