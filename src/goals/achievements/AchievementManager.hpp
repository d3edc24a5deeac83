#pragma once
#include "app/Service.hpp"
#include "goals/achievements/ActiveAchievementItem.hpp"

namespace cribbage {
// The achievements of the player who is logged in.
// FIXME: none yet.
class AchievementManager : public ReadyService {
 public:
  using Items = std::vector<Ptr<ActiveAchievementItem>>;
  static const Items& ActiveAchievementItems();  // locked ones too
  static bool AchievementAvalible() { return !ActiveAchievementItems().empty(); }
  static int StarsCollected();
};
}
