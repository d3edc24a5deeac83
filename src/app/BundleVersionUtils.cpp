#include "app/BundleVersionUtils.hpp"

#include <charconv>
#include <stdexcept>
#include <string>

namespace cribbage {
uint64_t BundleVersionUtils::BundleVersionToInt(std::string_view version) {
  uint64_t number = 0;
  std::string_view rest = version;
  for (int shift : {48, 40, 32, 0}) {
    const auto part = rest.substr(0, rest.find('.'));
    uint64_t value = 0;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
    if (error != std::errc{} || end != part.data() + part.size())
      throw std::invalid_argument("'" + std::string(version) + "' is no version");
    number += value << shift;
    if (part.size() == rest.size()) break;
    rest.remove_prefix(part.size() + 1);
  }
  return number;
}
}
