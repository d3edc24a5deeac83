#pragma once
#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>

#include "base/archive.hpp"

namespace services {
// Lets a player sit down at the tables. The accounts' desk writes it and the relay reads it; they share nothing but a
// key, so that each can be started anew without the other.
struct RelayPass {
  std::string player{};
  std::string name{};     // that he may bear there
  std::string address{};  // a keyed hash of where he logged in: guesses of a room's number count for it, too
  int64_t end = 0;        // in seconds since 1970; counts at the door only
  void Fields(Archive& a) { a("player", player), a("name", name), a("address", address), a("end", end); }
};

class PassKey {
 public:
  explicit PassKey(std::string key) : key(std::move(key)) {}
  // The one in this folder, made when there is none; only its user can read it.
  static PassKey In(const std::filesystem::path& folder);

  std::string Write(RelayPass pass) const;
  std::optional<RelayPass> Read(const std::string& text) const;  // nothing for a forged one
  std::string HashOf(const std::string& address) const;

 private:
  std::string key;
};
// Lets in whoever shows a pass that hasn't ended.
std::function<std::optional<RelayPass>(const std::string& text)> DoorWith(PassKey key);
}
