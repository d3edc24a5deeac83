#pragma once
#include "app/NotificationManager.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// What "WillAnimateMoveNotification" and "MoveNotification" carry: a move, before and after the table has shown it.
struct GameNotificationMove {
  static constexpr NotificationName WillAnimateMove{"WillAnimateMoveNotification"}, MoveShown{"MoveNotification"};
  Ptr<GameBoard> gameBoard;
  Ptr<Move> move;
  static void PostNotification(Payload sender, Ptr<GameBoard> board, Ptr<Move> move, bool isPreAnimation) {
    NotificationManager::PostNotification(std::move(sender), isPreAnimation ? WillAnimateMove : MoveShown,
                                          GameNotificationMove{std::move(board), std::move(move)});
  }
};
}
