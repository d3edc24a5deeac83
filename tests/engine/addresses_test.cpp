#include "engine/addresses.hpp"

#include <gtest/gtest.h>

namespace engine {
TEST(Addresses, PrivateOnesGoWithoutTls) {
  for (auto* address : {"127.0.0.1", "127.9.9.9", "10.1.2.3", "172.16.0.1", "172.31.255.255", "192.168.7.8",
                        "169.254.1.1", "::1", "fd12::1", "fe80::1%eth0", "::ffff:192.168.1.1"})
    EXPECT_TRUE(IsPrivateAddress(address)) << address;
  for (auto* address : {"8.8.8.8", "172.15.0.1", "172.32.0.1", "192.169.0.1", "100.64.0.1", "0.0.0.0", "2001:db8::1",
                        "::", "::ffff:8.8.8.8", "fec0::1", "localhost", "10.1", ""})
    EXPECT_FALSE(IsPrivateAddress(address)) << address;
}
TEST(Addresses, OfOneNetworkCountAsOne) {
  EXPECT_EQ(NetworkOf("2001:db8:1:2:3:4:5:6"), "2001:db8:1:2::");
  EXPECT_EQ(NetworkOf("::ffff:8.8.8.8"), "8.8.8.8");
  EXPECT_EQ(NetworkOf("8.8.8.8"), "8.8.8.8");
  EXPECT_EQ(NetworkOf("somewhere"), "somewhere");
}
}
