#pragma once
#include "engine/living.hpp"

namespace cribbage {
class GameBoard;

// Reports by how much games are won.
class GameScoreDiffAnalytics : public engine::Living {
 public:
  GameScoreDiffAnalytics();

 private:
  static void Check(const GameBoard& board);
};
}
