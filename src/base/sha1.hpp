#pragma once
#include <array>
#include <cstdint>
#include <string_view>

#include "base/namespace.hpp"

namespace base {
std::array<uint8_t, 20> Sha1(std::string_view bytes);  // to spread values evenly, not to keep secrets
}
