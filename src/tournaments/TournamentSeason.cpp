#include "tournaments/TournamentSeason.hpp"

// FIXME: no seasons yet.
namespace cribbage {
bool SeasonConfig::IsActiveSeason() const { return false; }
bool SeasonConfig::IsLastSeason() const { return false; }
bool SeasonConfig::IsUpcomingSeason() const { return false; }
std::string SeasonConfig::GetStartMonth() const { return {}; }
std::string SeasonConfig::GetEndMonth() const { return {}; }
std::string SeasonConfig::GetSeasonPeriod() const { return {}; }
void SeasonConfig::Fields(Archive& a) {
  a("Id", Id), a("Name", Name), a("Theme", Theme), a("Start", Start), a("End", End);
}

std::vector<SeasonConfig> TournamentSeason::GetSeasonsConfig() { return {}; }
void TournamentSeason::CheckActiveSeason() {}
void TournamentSeason::UpdateNewSeasonData() {}
OptionalText TournamentSeason::GetSeasonId() { return {}; }
OptionalText TournamentSeason::GetSeasonName() { return {}; }
OptionalText TournamentSeason::GetSeasonTheme() { return {}; }
OptionalText TournamentSeason::GetSeasonPeriod() { return {}; }
std::optional<int> TournamentSeason::GetLastSeasonCrownPoint(const std::string&) { return {}; }
bool TournamentSeason::IsEndSeason() { return false; }
bool TournamentSeason::IsJoinedOnCurrentSeason() { return false; }
void TournamentSeason::UserJoinedToSeason() {}
std::string TournamentSeason::CurrentSeasonID() { return {}; }
void TournamentSeason::SetCurrentSeasonID(const std::string&) {}
std::optional<bool> TournamentSeason::IsNewSeason() { return {}; }
void TournamentSeason::SaveActiveSeason() {}
}
