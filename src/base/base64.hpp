#pragma once
#include <string>
#include <string_view>

#include "base/namespace.hpp"

namespace base {
std::string ToBase64(std::string_view bytes);   // standard letters, padded, without line breaks
std::string FromBase64(std::string_view text);  // throws for anything else
}
