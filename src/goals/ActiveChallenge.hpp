#pragma once
#include "base/counted.hpp"
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(ChallengeState, Initialized, Charging, Available, Started, Completed, Collected)

// The data of "ChallengeUpdated" and "ChallengeCompleted".
// FIXME: only what others read until challenges are built.
class ActiveChallenge : public Counted {
 public:
  ChallengeState state = ChallengeState::Initialized;
  bool Skipped = false;
  void CompleteRecharge(int) {}
};
}
