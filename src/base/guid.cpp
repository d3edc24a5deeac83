#include "base/guid.hpp"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdint>
#include <stdexcept>

namespace base {
std::string NewGuid() {
  // The system's own source: whoever knows an installation's id can log in as it. (std::random_device would ask the
  // processor, which takes longer than a whole request to the accounts.)
  uint32_t part[4];
  if (getentropy(part, sizeof part) != 0) throw std::runtime_error("the system has no random numbers");
  const auto [a, b, c, d] = part;
  return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:04x}{:08x}", a, b >> 16, b & 0xfff, 0x8000 | (c >> 18), c & 0xffff,
                     d);
}
}
