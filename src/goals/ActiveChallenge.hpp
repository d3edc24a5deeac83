#pragma once
#include <string>

#include "base/counted.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(ChallengeState, Initialized, Charging, Available, Started, Completed, Collected)

// The data of "ChallengeUpdated" and "ChallengeCompleted".
// FIXME: only what others read until challenges are built.
class ActiveChallenge : public Counted {
 public:
  std::string challengeId;
  int gameCount = 0;
  ChallengeState state = ChallengeState::Initialized;
  bool Skipped = false;
  void CompleteRecharge(int) {}
};
}
