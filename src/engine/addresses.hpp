#pragma once
#include <string>

struct sockaddr;

namespace engine {
// Of this machine or of a private network: what goes there may go without TLS. For "192.168.1.2", "::1" and the like.
bool IsPrivateAddress(const std::string& address);
std::string AddressIn(const sockaddr& there);

// Whoever comes from there counts as one: the second half of an IPv6 address is each machine's own to choose.
std::string NetworkOf(const std::string& address);
}
