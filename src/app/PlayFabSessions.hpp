#pragma once
#include "engine/time.hpp"

namespace cribbage {
// How often and when the player comes, as the account keeps it; recorded before anybody is logged in.
struct PlayFabSessions {
  static int64_t sessionCount();
  static void RecordSession(engine::Utc date);
  static engine::Utc LastSession();  // before this one; now, in the first
};
}
