#pragma once

namespace cribbage {
// Counts what a player does during a tournament, and reports it once with his place.
struct TournamentAnalytics {
  static void RunAnalytics();
};
}
