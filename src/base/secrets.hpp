#pragma once
#include "base/archive.hpp"

namespace base {
// Whether a member of that name holds what logs somebody in or tells who it is: "token", "SessionTicket" ...
bool IsSecret(std::string_view key);
// The same with such values blanked, also inside texts that hold JSON themselves. For everything that is logged.
Json WithoutSecrets(Json value);
}
