#pragma once
#include "table/game/GameContainer.hpp"

namespace cribbage {
// What a player would see wrong while the table waits for him: a line for each difference from the board.
std::string DifferencesFromBoard(const GameContainer& table);
// The scores and pegs alone, which are right between any two moves.
std::string ScoresOffBoard(const GameContainer& table);
// The same for where the cards of the hands lie, once nothing moves any more.
std::string CardsOutOfPlace(const GameContainer& table);
}
