#pragma once
#include <cstdint>
#include <string>

namespace tools {
struct OnlineProof {
  long first, games, jobs;
  uint64_t seed;
  std::string course;    // one kind of trouble alone
  std::string pictures;  // a folder for both screens, every few seconds
  bool hostTests;        // he presses the keys of his console all the time, and the other one must notice nothing
};
// Two players and a relay, hundreds of times, in all kinds of trouble. False when anything was wrong.
bool ProveOnline(const OnlineProof& proof);
}
