#pragma once
#include <string>
#include <typeinfo>

#include "base/namespace.hpp"

namespace base {
std::string TypeName(const std::type_info& type);  // as written in the source, without namespaces
}
