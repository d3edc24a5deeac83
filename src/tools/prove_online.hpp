#pragma once
#include <cstdint>
#include <string>

namespace tools {
// Two players and a relay, hundreds of times; a third of the games is disturbed. False when anything was wrong. Both
// screens are drawn every few seconds when there is a folder for it. The host may be a tester, who presses the keys of
// his console all the time: the other one must notice nothing.
bool ProveOnline(long first, long games, uint64_t seed, long jobs, const std::string& pictures = {},
                 bool hostTests = false);
}
