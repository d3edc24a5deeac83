#pragma once
#include "app/GameNotificationMove.hpp"
#include "core/rules/ICribPlayer.hpp"

namespace cribbage {
// Counts how often a beginner plays otherwise than the strongest opponent would, in one first game.
class FtueDeviatedMovesReporter : public engine::Living {
 public:
  static void StartTracking(const GameBoard& board);
  explicit FtueDeviatedMovesReporter(const GameBoard& board);

 private:
  void OnMove(const Notification& notification);
  void HandleMove(const GameBoard& board, const Ptr<Move>& move);
  void HandleDiscard(const DiscardMove& move);
  void HandlePlay(const CardMove& move);
  const std::string boardId;
  Ptr<ICribPlayer> _bestAi;
  Ptr<DiscardMove> _hintedDiscard;
  Ptr<CardMove> _hintedPlayCard;
  int _deviatedMoves = 0;
};
}
