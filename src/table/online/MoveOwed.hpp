#pragma once
#include "core/rules/GameBoard.hpp"

namespace cribbage {
// Whether the game waits for such a move of this seat now. The player's finger, time-outs, whoever plays for an absent
// peer and moves from the relay all ask this. The master deals and turns the starter.
bool IsMoveOwed(const GameBoard& board, MoveType type, int seat, int masterSeat);
// Whether it waits for anything of this seat.
bool IsAnyMoveOwed(const GameBoard& board, int seat, int masterSeat);
// What somebody chooses; the rest follows from the cards.
bool IsDecision(MoveType type);
}
