#pragma once
#include <map>
#include <span>

#include "core/rules/GameBoard.hpp"

namespace cribbage {
// Plays games between computer players that nobody watches.
struct GameControllerDisplayless {
  static constexpr int mostMoves = 20000;
  // One player for each seat. False when somebody gave no move or the game found no end.
  static bool Play(GameBoard& board, std::span<const Ptr<ICribPlayer>> players);

  struct Result {
    int Score = 0, Win = 0;
  };
  static std::map<int, Result> PlayGame(const std::vector<Player>& players,
                                        const std::map<int, Ptr<ICribPlayer>>& cribPlayerById);
};
}
