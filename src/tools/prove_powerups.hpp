#pragma once
#include "core/rules/Enums.hpp"

namespace tools {
// An impatient player with many power-ups, and a back end that is slow, fails, and takes the game with it. False when
// one was paid without its effect, or worked without being paid.
bool ProvePowerups(cribbage::GameMode mode, long first, long games, uint64_t seed, long jobs);
}
