#include "base/compression.hpp"

#include <liblzf/lzf.h>

#include <cerrno>
#include <stdexcept>

namespace base {
std::string PackLzf(std::string_view bytes) {
  if (bytes.empty()) return {};
  std::string packed;
  unsigned size = 0;
  // What can't be made smaller grows a little.
  for (size_t room = bytes.size() + bytes.size() / 16 + 64; size == 0; room *= 2) {
    packed.resize(room);
    size = lzf_compress(bytes.data(), unsigned(bytes.size()), packed.data(), unsigned(packed.size()));
  }
  packed.resize(size);
  return packed;
}

std::string UnpackLzf(std::string_view packed) {
  constexpr size_t kMost = 64 << 20;
  std::string bytes;
  for (size_t room = packed.size() * 8 + 64; !packed.empty(); room *= 2) {
    bytes.resize(room);
    const unsigned size = lzf_decompress(packed.data(), unsigned(packed.size()), bytes.data(), unsigned(bytes.size()));
    if (size) {
      bytes.resize(size);
      break;
    }
    if (errno != E2BIG || room > kMost) throw std::runtime_error("not an LZF stream");
  }
  return bytes;
}
}
