#pragma once
#include <cstdint>

#include "services/relay/words.hpp"

namespace tools {
// How a stranger spoils others' evening. Each does one thing, and comes back whenever he is thrown out.
ENUMERATION(Mischief, KeepsLine, ShoutsAtWaiting, ShoutsInGame, ComesBack, LeavesTables, SeeksAll, LogsInAgain, Pings)
inline Mischief MischiefOf(int stranger) { return Mischief(stranger % int(NamesOf(Mischief()).Members().size())); }
inline bool HasVictim(Mischief mischief) {
  return mischief == Mischief::ShoutsAtWaiting || mischief == Mischief::ShoutsInGame || mischief == Mischief::ComesBack;
}
inline std::string VictimsRoom(int stranger) { return "Victim-" + std::to_string(stranger); }

inline constexpr int kStrangers = 2000;  // of a hundred machines with 20 accounts
void SpoilEvening(uint16_t relayPort);
}
