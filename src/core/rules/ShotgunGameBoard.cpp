/*
 * Starts all seats at 90 with 89 as the previous score, before the services may override them. The
 * deal leads straight to the cut, and counting is done once the crib player has counted.
 */
#include "core/rules/ShotgunGameBoard.hpp"

#include "core/rules/GameServices.hpp"

namespace cribbage {
REGISTER_SAVED(ShotgunGameBoard)

ShotgunGameBoard::ShotgunGameBoard(const GameConfiguration& config) : GameBoard(config) {
  currentScores.assign(currentScores.size(), 90);
  previousScores.assign(previousScores.size(), 89);
  Services().OverrideScores(*this);
}

void ShotgunGameBoard::DealMoveCompleted(DealMove&) {
  moveToNextPlayer(cribPlayer);
  UpdateStage(GameStage::CutDeck);
}

void ShotgunGameBoard::CountMoveComplete(CountMove& move) {
  if (move.player == cribPlayer) UpdateStage(GameStage::CountDone);
  moveToNextPlayer();
}
}
