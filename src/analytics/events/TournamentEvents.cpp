/*
 * Reports how tournaments end: the result with its crowns, the band of the final place, and
 * figures for the buckets at the top. The figures take one path, LogTournamentTopEvent, which
 * sends the event and also adds it to AnalyticsLogManager under the type tournament. No state is
 * kept here; the crowns are read from TournamentManager when the result is logged.
 */
#include "analytics/events/TournamentEvents.hpp"

#include "tournaments/TournamentManager.hpp"

namespace cribbage {
void TournamentEvents::LogTournamentResult(const TournamentPlayerData& data) {
  SafeInvoke([&] {
    Json parameters = ParametersOf("Rank", data.place, "Points", data.score);
    // Without crowns data the event still goes out, with Rank and Points alone.
    if (const auto* crowns = TournamentManager::CrownsData()) {
      const int points = TournamentManager::CrownPoints();
      // The reward is looked up by the place counted from zero, so place 1 asks for 0. max keeps a
      // negative crown count from being reported.
      parameters.update(ParametersOf("crownPointsTotal", points, "crownPointsIncrement",
                                     crowns->CrownPointsReward(data.place - 1), "seasonName", data.crownsSeason,
                                     "seasonCrowns", std::max(0, crowns->GetCrownCountByPoints(points)), "totalCrowns",
                                     TournamentManager::GetTotalEarnedCrownsInSeason()));
    }
    LogEvent("Tournament_Result", parameters);
  });
}

void TournamentEvents::TS_PlayerSegmentRankTracking(int finalPlace) {
  // Tested in rising order, so each upper limit also sets the next lower one: 7 is above 5 and
  // gives 06_10, 41 gives 41plus.
  const auto* range = finalPlace <= 5    ? "04_05"
                      : finalPlace <= 10 ? "06_10"
                      : finalPlace <= 20 ? "11_20"
                      : finalPlace <= 30 ? "21_30"
                      : finalPlace <= 40 ? "31_40"
                                         : "41plus";
  // Places up to 3 are named one by one, so place 2 gives tournament_rank_02 and range goes
  // unused.
  Send("tournament_rank_" + (finalPlace <= 3 ? fmt::format("0{}", finalPlace) : range), {});
}

void TournamentEvents::LogTournamentTopEvent(std::string_view bucket, const std::string& category, int finalPlace,
                                             int value, const char* reporter) {
  // Bucket 10 and category TimeSpent give Tournament_Top10_TimeSpent.
  const auto name = fmt::format("{}_Top{}_{}", TournamentEventPrefix, bucket, category);
  // reporter is passed on, so that the event carries the public method and not this helper.
  Send({name, reporter}, float(value), "FinalRank", finalPlace);
  AnalyticsLogManager::Instance().AddFBAnalyticsLog(EnumAnalyticType::tournament, name,
                                                    {{"FinalRank", finalPlace}, {category, value}});
}
void TournamentEvents::TS_TimeSpent(std::string_view bucket, int finalPlace, int minutes) {
  LogTournamentTopEvent(bucket, "TimeSpent", finalPlace, minutes);
}
void TournamentEvents::TS_FinalPoints(std::string_view bucket, int finalPlace, int points) {
  LogTournamentTopEvent(bucket, "FinalPoints", finalPlace, points);
}
void TournamentEvents::TS_PowerUpsUsed(std::string_view bucket, int finalPlace, int powerUps) {
  LogTournamentTopEvent(bucket, "PowerUpsUsed", finalPlace, powerUps);
}
void TournamentEvents::TS_CreditsSpent(std::string_view bucket, int finalPlace, int coins) {
  LogTournamentTopEvent(bucket, "CreditsSpent", finalPlace, coins);
}
void TournamentEvents::TS_GamePlayed(std::string_view bucket, int finalPlace, int games) {
  LogTournamentTopEvent(bucket, "GamesPlayed", finalPlace, games);
}
void TournamentEvents::TS_CrownEarned(std::string_view seasonName, int days, int crownLevel) {
  // Padded to two digits: level 3 gives Tournament_Crown03_Earned.
  const auto name = fmt::format("Tournament_Crown{:02}_Earned", crownLevel);
  Send(name, float(days), "Season", seasonName);
  AnalyticsLogManager::Instance().AddFBAnalyticsLog(EnumAnalyticType::tournament, name,
                                                    {{"Season", seasonName}, {"Value", days}});
}
std::string TournamentEvents::GetEventName(std::string_view separator, const std::vector<std::string>& terms) {
  return fmt::format("{}", fmt::join(terms, separator));
}
}
