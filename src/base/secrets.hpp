#pragma once
#include "base/archive.hpp"

namespace base {
// Whether a member of that name holds what logs somebody in: "token", "SessionTicket", "x-authorization" ...
bool IsSecret(std::string_view key);
// The same with such values blanked, also inside texts that hold JSON themselves. For everything that is logged.
Json WithoutSecrets(Json value);
}
