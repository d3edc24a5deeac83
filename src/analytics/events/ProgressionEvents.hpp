/*
 * Declares static reporters for progression that send through the inherited EventPipeline; the
 * perk types are only declared ahead, which is enough for references.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
class ActivePerk;
struct Perk;

// Levels, leagues and perks, and the goals in slots.
struct ProgressionEvents : EventPipeline {
  static void LogLevelUp(int level);
  static void Log_LeagueLevelUp();  // after the new league was stored
  static void LogDifficultyUnlocked(LeagueType league);
  static void MedalsEarned(int count, EnumMember source);
  static void LogPerkSelected(const Perk& chosen, const Perk& other);
  // Sends nothing when the perk has no definition to name it by.
  static void LogPerkExpired(const ActivePerk& perk);

  static void PS_DiffLevelUnlocked(const std::string& leagueName, int gamesPlayed, int minutesPlayed);
  static void PS_GoalCompletedTotalPerDay(int count);
  static void PS_GoalCompleteGamePlay(std::string_view goalId, std::string_view difficulty, int gamesPlayed,
                                      int minutesPlayed);
  static void PS_GoalComplete(std::string_view difficulty);
  // The goal's id takes no part in the event.
  static void PS_GoalAutoComplete(std::string_view goalId, std::string_view difficulty);
  // True is reported as Coin, false as RV.
  static void PS_CoolDownTimerSkip(std::string_view goalType, bool byCoins);
  static void PS_RefreshGoal(std::string_view difficulty, bool byCoins);
};
}
