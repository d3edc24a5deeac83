#pragma once
#include "core/rules/GameBoard.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Hears every move that the table is given. What the rules alone make of the same moves can be compared with it.
class GameRecord : public engine::Living {
 public:
  GameRecord();
  void PlayAgain(GameBoard& fresh) const;  // throws for a move that the rules don't offer

  // One JSON text for each move since the start of the game.
  std::vector<std::string> moves;
};
}
