#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

#include "app/NotificationName.hpp"

namespace cribbage {
// The player's level, and the experience within it.
struct LevelManager {
  static constexpr NotificationName LevelUpdatedNotificaton{"LevelUpdated"};
  static constexpr NotificationName ExperienceUpdatedNotifiation{"ExperienceUpdated"};

  static int level();
  static int64_t awardedXP();
  static int64_t xpThreshold() { return ThresholdForLevel(level()); }
  static int64_t ThresholdForLevel(int level);
  static bool isReadyToLevelUp() { return awardedXP() >= xpThreshold(); }
  static void AddExperience(int64_t points, const std::function<void(bool leveledUp, int64_t awardedXP)>& handler = {});
};
}
