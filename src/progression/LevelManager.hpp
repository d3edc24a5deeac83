/*
 * Gives the game the player's level and points as static functions without any state of their own.
 * Threshold and readiness are worked out anew at each call from the current level, so they follow
 * a level change at once. AddExperience adds points and moves up by itself, while
 * CheckXPAndLevelUp acts on points that are stored already.
 */
#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "app/records/Levels.hpp"

namespace cribbage {
// The player's level, and the experience within it.
struct LevelManager {
  static constexpr NotificationName LevelUpdatedNotificaton{"LevelUpdated"};
  static constexpr NotificationName ExperienceUpdatedNotifiation{"ExperienceUpdated"};
  static constexpr auto DEFAULT_LEVEL_TABLE_ID = "default";

  static int level();
  static int64_t awardedXP();
  static int xpThreshold() { return ThresholdForLevel(level()); }
  static int ThresholdForLevel(int level) { return GetDefinitionForLevel(level).xpThreshold; }
  // Reaching the threshold exactly is enough, the same test as in CheckXPAndLevelUp.
  static bool isReadyToLevelUp() { return awardedXP() >= xpThreshold(); }
  static const LevelDefinition& GetDefinitionForLevel(int level);  // beyond the table its last one
  static const std::vector<LevelDefinition>& levels();

  static void AddExperience(int64_t points, const std::function<void(bool leveledUp, int64_t awardedXP)>& handler = {});
  static bool CheckXPAndLevelUp();
  // What the back end says, or 0 when no player can have that.
  static int CheckExpByOverflowSynk(int64_t addXpPoint, int currentLevel, const std::string& eventPlace,
                                    const std::function<void(bool rejected)>& handler = {});
  static int CheckExpByOverflow(int64_t addXpPoint, const std::string& eventPlace);
  static void RemoveExperience(int points);
  static void SetZeroExperience();
  static void IncrementLevel();
  static void DecrementLevel();
};
}
