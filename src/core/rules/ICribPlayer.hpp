#pragma once
#include <string>

#include "core/rules/Move.hpp"

namespace cribbage {
class GameBoard;

// Whoever plays without hands: asked for the move to make now, and for what it overlooks when it counts.
class ICribPlayer : public Counted {
 public:
  virtual std::string playerType() const = 0;
  virtual int DifficultyLevel() const = 0;
  virtual Ptr<Move> GetBestMove(GameBoard& board) = 0;  // null when the stage has none
  // The points forgotten of one combination; `current` were forgotten before in this count.
  virtual int GetMistake(int points, int current) = 0;
};
}
