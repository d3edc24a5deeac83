#pragma once
#include <filesystem>

#include "multiplayer/ConnectionManager.hpp"

namespace cribbage {
struct OnlineManner {
  MultiplayerGameMode mode;
  uint64_t seed;
  int thinks;                      // seconds at most, now and then
  std::filesystem::path folder{};  // with all that he keeps between two starts
  double begun = 0;                // in seconds of the evening
};
// In a process of his own, in step with whoever is at the other end of the socket; obeys his orders.
[[noreturn]] void PlayOnline(int socket, const OnlineManner& manner);
}
