#pragma once
#include "core/rules/ICribPlayer.hpp"
#include "core/rules/Moves.hpp"

namespace cribbage {
// Plays by fixed rules, of which the higher levels know more.
class ComputerPlayer : public ICribPlayer {
 public:
  static constexpr int MinDifficulty = 1, MaxDifficulty = 6;

  explicit ComputerPlayer(int difficultyLevel = MinDifficulty) { SetDifficultyLevel(difficultyLevel); }
  std::string playerType() const override;
  int DifficultyLevel() const override { return difficultyLevel; }
  void SetDifficultyLevel(int level);
  Ptr<Move> GetBestMove(GameBoard& board) override;
  int GetMistake(int points, int current) override;

  static Ptr<CutMove> GetCutMove(const GameBoard& board, int level);

 private:
  Ptr<Move> GetDiscard(const GameBoard& board) const;
  Ptr<Move> GetCardPlay(const GameBoard& board) const;

  int difficultyLevel = MinDifficulty;
};

// Also takes points that its opponent missed.
class ComputerPlayerMuggins : public ComputerPlayer {
 public:
  using ComputerPlayer::ComputerPlayer;
  Ptr<Move> GetBestMove(GameBoard& board) override;
};
}
