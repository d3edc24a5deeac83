#include "goals/achievements/AchievementManager.hpp"

#include "app/PlayerData.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
const AchievementManager::Items& AchievementManager::ActiveAchievementItems() { return PlayerData::Of<Items>(); }
int AchievementManager::StarsCollected() { return StatisticsManager::AchievementStarsCount(); }
}
