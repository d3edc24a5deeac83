/*
 * Declares static reporters for tournament results and rankings, where the figures for the top
 * places share one private helper.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
struct TournamentPlayerData;

// Ranking events name the bucket of the final place in two digits: "10".
struct TournamentEvents : EventPipeline {
  static constexpr auto TournamentEventPrefix = "Tournament";
  static void LogTournamentResult(const TournamentPlayerData& data);
  // Builds the rank into the event name and sends no parameters.
  static void TS_PlayerSegmentRankTracking(int finalPlace);
  static void TS_TimeSpent(std::string_view bucket, int finalPlace, int minutes);
  static void TS_FinalPoints(std::string_view bucket, int finalPlace, int points);
  static void TS_PowerUpsUsed(std::string_view bucket, int finalPlace, int powerUps);
  static void TS_CreditsSpent(std::string_view bucket, int finalPlace, int coins);
  static void TS_GamePlayed(std::string_view bucket, int finalPlace, int games);
  static void TS_CrownEarned(std::string_view seasonName, int days, int crownLevel);
  // Joins the terms with the separator between them and sends nothing.
  static std::string GetEventName(std::string_view separator, const std::vector<std::string>& terms);

 private:
  // The default argument is evaluated where the call stands, so reporter becomes the name of the
  // calling method, such as TS_TimeSpent.
  static void LogTournamentTopEvent(std::string_view bucket, const std::string& category, int finalPlace, int value,
                                    const char* reporter = __builtin_FUNCTION());
};
}
