#include "base/guid.hpp"

#include <fmt/format.h>

#include <random>

namespace base {
std::string NewGuid() {
  // The system's own source: whoever knows an installation's id can log in as it.
  static thread_local std::random_device source;
  const uint32_t a = source(), b = source(), c = source(), d = source();
  return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:04x}{:08x}", a, b >> 16, b & 0xfff, 0x8000 | (c >> 18), c & 0xffff,
                     d);
}
}
