#pragma once
#include <optional>

#include "engine/living.hpp"
#include "engine/time.hpp"

namespace cribbage {
// Measures how long players wait for an opponent, from the lobby's button to the first deal.
class MatchmakingAnalyticsTracker : public engine::Living {
 public:
  MatchmakingAnalyticsTracker();

 private:
  void Report(std::string_view outcome, const std::string& details);
  std::optional<engine::Utc> matchmakingStartTime;
};
}
