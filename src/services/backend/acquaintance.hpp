#pragma once
#include <filesystem>

#include "services/backend/backend.hpp"

namespace services {
// A service elsewhere, as this device knows it: whose accounts it has, its clock, and by which key the player is known
// there. Starts without a network go by what is remembered.
class Acquaintance {
 public:
  explicit Acquaintance(const std::string& address);
  std::unique_ptr<BackendWire> Wire() const { return OpenHttpWire(address); }
  ServiceFacts Facts() const;  // as last heard
  // Asks who that is, when it isn't known or in doubt; not for long. Only then the player can begin anew.
  void Meet();
  const std::filesystem::path& Folder();  // of what the player keeps here; the same until the next start

  bool MustAsk() const;                  // first, before it hears any key or ticket
  bool Hear(const ServiceFacts& facts);  // false for others than the player's accounts
  void KnowsPlayer();
  BackendRequest ForThere(BackendRequest request) const;

 private:
  struct Known {
    std::string accounts{}, others{};  // the player's, and those that have answered in their place
    bool knowsPlayer = false, isTrial = false;
    int relayPort = 0;
    int64_t since = 0, ahead = 0;  // milliseconds: when the others came, and its clock
    void Fields(Archive& a);
  };
  static std::filesystem::path FolderOf(const std::string& name);
  std::filesystem::path FindFolder() const;
  void Doubt(const std::string& others);
  void Keep() const;

  const std::string address, origin;  // its host's name, where TLS proves it
  Known known;
  std::filesystem::path folder;
  double heard = -1e9;
};

std::string ServiceAddress(std::string given);  // as we write it; throws for what is none
// Null with the accounts of this machine.
std::shared_ptr<Acquaintance> ServiceElsewhere();
std::filesystem::path PlayerFolder();  // whoever plays with several services keeps his things apart
// Folders of what he has played before it was known that these are accounts which he had played with before.
std::vector<std::filesystem::path> PlayedMeanwhile();
}
