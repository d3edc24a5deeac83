#pragma once
#include <string>
#include <typeindex>

#include "base/namespace.hpp"

namespace base {
std::string TypeName(std::type_index type);  // as written in the source, without namespaces
}
