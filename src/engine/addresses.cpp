#include "engine/addresses.hpp"

#include <arpa/inet.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <optional>

namespace engine {
using AddressBytes = std::array<uint8_t, 16>;
static constexpr AddressBytes kMapped{0, 0, 0, 0, 0,    0,
                                      0, 0, 0, 0, 0xff, 0xff};  // an IPv4 address in the form of the others

static std::optional<AddressBytes> BytesOf(std::string address) {
  address = address.substr(0, address.find('%'));  // fe80::1%eth0
  AddressBytes bytes = kMapped;
  if (inet_pton(AF_INET, address.c_str(), &bytes[12]) == 1 || inet_pton(AF_INET6, address.c_str(), bytes.data()) == 1)
    return bytes;
  return {};
}
static bool IsMapped(const AddressBytes& bytes) {
  return std::equal(bytes.begin(), bytes.begin() + 12, kMapped.begin());
}

bool IsPrivateAddress(const std::string& address) {
  const auto bytes = BytesOf(address);
  if (!bytes) return false;
  const auto& b = *bytes;
  if (IsMapped(b))
    return b[12] == 127 || b[12] == 10 || (b[12] == 172 && b[13] >> 4 == 1) || (b[12] == 192 && b[13] == 168) ||
           (b[12] == 169 && b[13] == 254);
  return b == AddressBytes{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1} || (b[0] & 0xfe) == 0xfc ||
         (b[0] == 0xfe && b[1] >> 6 == 2);
}
std::string AddressIn(const sockaddr& there) {
  char text[INET6_ADDRSTRLEN] = "";
  const bool isOld = there.sa_family == AF_INET;
  const void* bytes = isOld ? static_cast<const void*>(&reinterpret_cast<const sockaddr_in&>(there).sin_addr)
                            : &reinterpret_cast<const sockaddr_in6&>(there).sin6_addr;
  if (isOld || there.sa_family == AF_INET6) inet_ntop(there.sa_family, bytes, text, sizeof text);
  return text;
}
std::string NetworkOf(const std::string& address) {
  auto bytes = BytesOf(address);
  if (!bytes) return address;
  char text[INET6_ADDRSTRLEN] = "";
  if (IsMapped(*bytes)) return inet_ntop(AF_INET, &(*bytes)[12], text, sizeof text);
  std::fill(bytes->begin() + 8, bytes->end(), uint8_t(0));
  return inet_ntop(AF_INET6, bytes->data(), text, sizeof text);
}
}
