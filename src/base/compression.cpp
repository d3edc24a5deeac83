#include "base/compression.hpp"

#include <liblzf/lzf.h>
#include <zlib.h>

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
  std::string bytes;
  for (size_t room = packed.size() * 8 + 64; !packed.empty(); room *= 2) {
    room = std::min(room, kMostUnpacked);
    bytes.resize(room);
    const unsigned size = lzf_decompress(packed.data(), unsigned(packed.size()), bytes.data(), unsigned(bytes.size()));
    if (size) {
      bytes.resize(size);
      break;
    }
    if (errno != E2BIG || room >= kMostUnpacked) throw std::runtime_error("not an LZF stream");
  }
  return bytes;
}

static z_stream StreamOf(std::string_view bytes) {
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  return stream;
}
constexpr int kRawDeflate = -15;

std::string PackDeflate(std::string_view bytes) {
  auto stream = StreamOf(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kRawDeflate, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  std::string packed(deflateBound(&stream, bytes.size()), 0);
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::string UnpackDeflate(std::string_view packed, size_t most) {
  auto stream = StreamOf(packed);
  if (inflateInit2(&stream, kRawDeflate) != Z_OK) throw std::bad_alloc();
  std::string bytes;
  int result = Z_OK;
  char part[16384];
  while (result == Z_OK && bytes.size() <= most) {
    stream.next_out = reinterpret_cast<Bytef*>(part);
    stream.avail_out = sizeof part;
    result = inflate(&stream, Z_NO_FLUSH);
    bytes.append(part, sizeof part - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || bytes.size() > most) throw std::runtime_error("not a deflate stream");
  return bytes;
}
}
