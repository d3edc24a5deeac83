#pragma once
#include "app/NotificationName.hpp"

namespace cribbage {
class IGoalProgressionData;

// Those of one slot carry GoalProgressionNotificationData.
struct ProgressionNotifications {
  static constexpr NotificationName PROGRESSION_NEW{"ps:new"}, PROGRESSION_UPDATE{"ps:update"},
      PROGRESSION_RESET{"ps:reset"}, PROGRESSION_COLLECT{"ps:collect"}, GOAL_PROGRESSION_RESET{"ps:goalReset"},
      GOAL_PROGRESSION_UPDATE{"ps:goalUpdate"}, GOAL_PROGRESSION_COLPLETE{"ps:completeUpdate"},
      GOAL_PROGRESSION_SKIP{"ps:skipUpdate"}, GOAL_PROGRESSION_REFRESH_BY_COINS{"ps:refreshByCoins"},
      GOAL_PROGRESSION_REFRESH_BY_ADD{"ps:refreshByADD"};
};
struct GoalProgressionNotificationData {
  int GoalIndex = 0;
  IGoalProgressionData* GoalData = nullptr;
};
}
