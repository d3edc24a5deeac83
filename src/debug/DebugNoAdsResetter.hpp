#pragma once
#include "engine/task.hpp"

namespace cribbage {
// Gives "no ads" back to the phone's store, so that it can be bought again.
struct DebugNoAdsResetter {
  // Fails when store or catalogue don't answer.
  static engine::Task<> ResetPurchases();
  // Asks first: whoever buys it again must be a new player, so all that the device keeps goes, too.
  static void AskAndResetApplication();
};
}
