#pragma once
#include <memory>

#include "services/relay/relay.hpp"

namespace services {
// A player is a socket; most systems allow a program a thousand unless it asks.
void AllowManySockets();

// Whom the relay serves. Strangers from elsewhere come through a proxy on this machine, which speaks TLS with them.
struct RelayDoor {
  uint16_t port = 0;           // without one it finds its own, for the games of this machine only
  bool isBehindProxy = false;  // else this machine and private networks
  size_t mostLines = 20000;
};

// The relay at work, on one thread.
class RelayServer {
 public:
  explicit RelayServer(Relay::PassReader readPass, RelayDoor door = {});  // throws when somebody has this port
  ~RelayServer();
  uint16_t Port() const;
  void Run(double patience);  // until nobody has been there for so many seconds
  void Stop();                // from any thread

 private:
  struct Impl;
  std::unique_ptr<Impl> impl;
};
}
