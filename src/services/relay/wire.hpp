#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/namespace.hpp"

namespace services {
// The way from a game to the relay and back; whole messages in order, without waiting.
class RelayWire {
 public:
  virtual ~RelayWire() = default;
  virtual void Send(const std::string& message) = 0;
  virtual std::optional<std::string> Next() = 0;
  virtual bool Broken() = 0;  // and all that came before has been taken
};
using WireMaker = std::function<std::unique_ptr<RelayWire>()>;

inline std::function<void()> noRelayFound;  // called when a game wants one

// To the relay of the accounts that the game uses; on this machine its port stands in their folder.
std::unique_ptr<RelayWire> OpenRelayWire();
std::unique_ptr<RelayWire> OpenRelayWireTo(const std::string& address, int port);
std::filesystem::path RelayFolder();
std::filesystem::path RelayPortFile(const std::filesystem::path& folder);
}
