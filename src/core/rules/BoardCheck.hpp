#pragma once
#include <string>

#include "core/rules/GameBoard.hpp"

namespace cribbage {
// What makes a board from outside unfit to be played; empty when it is sound. Everything behind the border
// indexes with what stands here.
std::string FaultOf(const GameBoard& board);
// The same for a single move from a peer.
std::string FaultOf(const Move& move, int seats);
}
