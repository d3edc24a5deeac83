#pragma once
#include <strings.h>

#include <optional>

#include "base/enums.hpp"

namespace cribbage {
// For names that people write into remote variables.
template <Named E>
std::optional<E> ParseAnyCase(std::string_view name) {
  for (auto& [known, value] : NamesOf(E{}).Members())
    if (known.size() == name.size() && strncasecmp(known.data(), name.data(), name.size()) == 0) return E(value);
  return {};
}
}
