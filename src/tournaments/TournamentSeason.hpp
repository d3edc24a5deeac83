#pragma once
#include "app/Setting.hpp"
#include "base/archive.hpp"

namespace cribbage {
struct SeasonConfig {
  std::string Id, Name, Theme;
  int64_t Start = 0, End = 0;  // seconds since 1970, UTC; both belong to the season
  bool IsActiveSeason() const;
  bool IsLastSeason() const;  // it is over
  bool IsUpcomingSeason() const;
  std::string GetStartMonth() const;
  std::string GetEndMonth() const;
  std::string GetSeasonPeriod() const;  // "Dec-Mar"
  void Fields(Archive& a);
};

// The seasons in which crowns are collected. Without an active one there is nothing to tell.
struct TournamentSeason {
  static constexpr auto CURRENT_SEASON_KEY = "", PLAYFAB_USERDATA_CROWN_KEY = "tournamentSeasonsStats";

  static std::vector<SeasonConfig> GetSeasonsConfig();
  static void CheckActiveSeason();
  static void UpdateNewSeasonData();
  static OptionalText GetSeasonId();
  static OptionalText GetSeasonName();
  static OptionalText GetSeasonTheme();
  static OptionalText GetSeasonPeriod();
  static std::optional<int> GetLastSeasonCrownPoint(const std::string& seasonId);  // none: not known
  static bool IsEndSeason();  // the tournament of the moment belongs to the next one
  static bool IsJoinedOnCurrentSeason();
  static void UserJoinedToSeason();

  // The season that this player was shown last.
  static std::string CurrentSeasonID();
  static void SetCurrentSeasonID(const std::string& id);
  static std::optional<bool> IsNewSeason();
  static void SaveActiveSeason();
};
}
