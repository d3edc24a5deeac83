#pragma once
#include "goals/achievements/ActiveAchievementItem.hpp"

namespace cribbage {
using ActiveAchievementsData = std::map<std::string, AchivementStateData>;  // by the achievement's id

// How far the player is with each achievement: on this phone, and in his account for the others.
struct AchievementsDataManager {
  static constexpr auto ACHIEVEMENT_PLAYER_DATA_KEY = "activeAchievementsData";
  static const ActiveAchievementsData& Data();
  static const AchivementStateData* GetAchievementStateDataByID(const std::string& id);  // null for none
  static void Keep(const ActiveAchievementsData& changed);
  static void Forget();            // for testers: all of it, from the next start on
  static void MergePlayFabData();  // what a login brought
  static void SynkPlayFabData();   // to the account, when something is new
  // Whichever is further; one that the account calls finished is.
  static ActiveAchievementsData Merged(ActiveAchievementsData local, const ActiveAchievementsData& cloud);
};

// The list that a player gets is chosen once for each `achievementConfigId`: a changed one needs a new id.
const std::vector<AchievementItemSpecification>& AvailableAchievements();
}
