#pragma once
#include <string>

namespace cribbage {
// What a label shows of a name that a player, his login or another device has given: no markup, and no endless one.
std::string PlainName(const std::string& name);
}
