/*
 * Reports levels, leagues, medals, perks and goals as named events. The plain ones go through
 * Send, and those of the goal system through SendAndShow with the type progressionSystem. Nothing
 * is kept between calls apart from a constant set of milestone levels, but the league event reads
 * the current league from LeagueManager at the moment of the call.
 */
#include "analytics/events/ProgressionEvents.hpp"

#include <set>

#include "progression/LeagueManager.hpp"
#include "progression/PerkManager.hpp"

namespace cribbage {
using enum EnumAnalyticType;

void ProgressionEvents::LogLevelUp(int level) {
  // Each level from 3 to 15, then wider steps: level 15 sends af_level_achieved_15 as well, level
  // 16 only the general event.
  static const std::set milestones{3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 20, 25, 30, 40, 50};
  // The level goes out under three keys, as text under af_level; DeltaDNAEventFactory reads the
  // one named level.
  Send("fb_mobile_level_achieved", {}, "fb_level", level, "af_level", std::to_string(level), "level", level);
  if (milestones.contains(level)) Send(fmt::format("af_level_achieved_{}", level), {});
}
void ProgressionEvents::Log_LeagueLevelUp() { Send("Game_LeagueUp", {}, "league", LeagueManager::CurrentLeague()); }
void ProgressionEvents::LogDifficultyUnlocked(LeagueType league) {
  Send("Difficulty_Unlocked", {}, "difficulty", league);
}
// DeltaDNAEventFactory knows the sources DifficultyPurchase and ChallengeComplete and reports
// others as UNKNOWN.
void ProgressionEvents::MedalsEarned(int count, EnumMember source) {
  Send("Medals_Earned", {}, "medalsEarnedCount", count, "medalsEarnedSource", source);
}
void ProgressionEvents::LogPerkSelected(const Perk& chosen, const Perk& other) {
  Send("PerkSelected", {}, "Selected", chosen.id, "Rejected", other.id);
}
void ProgressionEvents::LogPerkExpired(const ActivePerk& perk) {
  // A perk whose definition isn't found is not reported. The coins spent are sent with the perk's
  // id as their key.
  if (const auto* known = perk.Perk()) Send("PerkExpired", {}, known->id, perk.coinsSpent, "Uses", perk.uses);
}

void ProgressionEvents::PS_DiffLevelUnlocked(const std::string& leagueName, int gamesPlayed, int minutesPlayed) {
  // The league is part of the event name, so each league has an event of its own.
  SendAndShow(progressionSystem, "DiffLevelUnlocked" + leagueName, {}, "GamesPlayed", gamesPlayed, "TimePlayed",
              minutesPlayed);
}
void ProgressionEvents::PS_GoalCompletedTotalPerDay(int count) {
  SendAndShow(progressionSystem, "GoalCompleted_TotalPerDay", {}, "GoalsCompleted", count);
}
void ProgressionEvents::PS_GoalCompleteGamePlay(std::string_view goalId, std::string_view difficulty, int gamesPlayed,
                                                int minutesPlayed) {
  SendAndShow(progressionSystem, "GoalCompletedGameplay", {}, "ID", goalId, "DiffLevel", difficulty, "GamesPlayed",
              gamesPlayed, "TimePlayed", minutesPlayed);
}
void ProgressionEvents::PS_GoalComplete(std::string_view difficulty) {
  SendAndShow(progressionSystem, "GoalCompleted", {}, "DiffLevel", difficulty);
}
void ProgressionEvents::PS_GoalAutoComplete(std::string_view, std::string_view difficulty) {
  SendAndShow(progressionSystem, "GoalAutoComplete", {}, "DiffLevel", difficulty);
}
void ProgressionEvents::PS_CoolDownTimerSkip(std::string_view goalType, bool byCoins) {
  SendAndShow(progressionSystem, "CooldownTimerSkip", {}, "LoopSpeed", goalType, "RefreshCurrency",
              byCoins ? "Coin" : "RV");
}
void ProgressionEvents::PS_RefreshGoal(std::string_view difficulty, bool byCoins) {
  SendAndShow(progressionSystem, "GoalRefresh", {}, "DiffLevel", difficulty, "RefreshCurrency",
              byCoins ? "Coin" : "RV");
}
}
