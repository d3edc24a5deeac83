#pragma once
#include <string>

#include "base/namespace.hpp"

namespace base {
std::string NewGuid();  // nobody can guess it: "0f8fad5b-d9cb-469f-a165-70867728950e"
}
