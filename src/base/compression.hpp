#pragma once
#include <string>
#include <string_view>

#include "base/namespace.hpp"

namespace base {
// Raw LZF streams: fast and small, without a header. Damage may go unnoticed: check what comes out.
std::string PackLzf(std::string_view bytes);
std::string UnpackLzf(std::string_view packed);  // throws for what is no such stream
// Neither unpacks more than this, whatever a stream promises.
inline constexpr size_t kMostUnpacked = 64 << 20;
// Raw deflate streams, without header and checksum: smaller and slower.
std::string PackDeflate(std::string_view bytes);
std::string UnpackDeflate(std::string_view packed, size_t most);  // throws likewise
inline std::string UnpackDeflate(std::string_view packed) { return UnpackDeflate(packed, kMostUnpacked); }
}
