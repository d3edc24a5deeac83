#pragma once
#include "base/archive.hpp"
#include "multiplayer/ConnectionManager.hpp"

namespace cribbage {
ENUMERATION(OnlinePlace, Outside, Lobby, Table, EndPanel, Home)
ENUMERATION(OnlineResult, Open, Won, Lost, Undecided)

// What a player of the proof tells about himself whenever it has changed.
struct OnlineReport {
  OnlinePlace place{};
  OnlineResult result{};  // of his latest game
  bool isForfeit = false;
  int games = 0, fees = 0;
  int highest = 0;                   // score
  std::string board{};               // all that both must agree on, while the table rests
  std::string dialog{};              // its title
  std::vector<std::string> moves{};  // the board after each one since the last report
  bool operator==(const OnlineReport&) const = default;
  void Fields(Archive& a);
};

struct OnlineManner {
  MultiplayerGameMode mode;
  uint64_t seed;
  int thinks;  // seconds at most, now and then
};
// In a process of his own, in step with whoever is at the other end of the socket; obeys his orders.
[[noreturn]] void PlayOnline(int socket, const OnlineManner& manner);
}
