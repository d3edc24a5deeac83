#include "core/ai/BestMoveCardUtil.hpp"

#include "core/ai/ComputerPlayer.hpp"
#include "core/ai/PeggingScore.hpp"

namespace cribbage {
Ptr<PlayingCard> BestMoveCardUtil::GetBetCardMove(const GameBoard& board) {
  if (board.stage == GameStage::PlayCards) return PeggingScore(board, ComputerPlayer::MaxDifficulty).BestCard();
  if (board.stage == GameStage::Initial) return ComputerPlayer::GetCutMove(board, ComputerPlayer::MaxDifficulty)->card;
  LogInfo("No move for {}", Name(board.stage));
  return {};
}
int BestMoveCardUtil::ScoreMove(const GameBoard& board, const CardMove& move) {
  return PeggingScore(board, ComputerPlayer::MaxDifficulty).Of(*move.card);
}
}
