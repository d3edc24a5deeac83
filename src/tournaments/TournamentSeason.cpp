#include "tournaments/TournamentSeason.hpp"

#include "app/PlayerRecord.hpp"
#include "app/records/TitleData.hpp"
#include "backend/PlayFabManager.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/CrownScrollAsset.hpp"

namespace cribbage {
static int64_t SecondsOf(Utc time) { return std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count(); }
static int64_t SeasonNow() { return SecondsOf(engine::TheClock().UtcNow()); }
bool SeasonConfig::IsActiveSeason() const { return Start <= SeasonNow() && SeasonNow() <= End; }
bool SeasonConfig::IsLastSeason() const { return SeasonNow() >= End; }
bool SeasonConfig::IsUpcomingSeason() const { return Start >= SeasonNow(); }
static std::string MonthOf(int64_t time) {
  static constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                           "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
  const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(Utc(std::chrono::seconds(time))));
  return months[unsigned(date.month()) - 1];
}
std::string SeasonConfig::GetStartMonth() const { return MonthOf(Start); }
std::string SeasonConfig::GetEndMonth() const { return MonthOf(End); }
std::string SeasonConfig::GetSeasonPeriod() const { return fmt::format("{}-{}", GetStartMonth(), GetEndMonth()); }
void SeasonConfig::Fields(Archive& a) {
  a("Id", Id), a("Name", Name), a("Theme", Theme), a("Start", Start), a("End", End);
}

namespace {
struct SeasonCrownData {
  int crownPoints = 0;
  void Fields(Archive& a) { a("crownPoints", crownPoints); }
};
// When a season ends and the next isn't known, the last one stays.
struct ActiveSeason {
  std::optional<SeasonConfig> currentActiveSeason;
};
const std::optional<SeasonConfig>& CurrentActiveSeason() { return PlayerData::Of<ActiveSeason>().currentActiveSeason; }
}

std::vector<SeasonConfig> TournamentSeason::GetSeasonsConfig() {
  std::vector<SeasonConfig> seasons;
  const Json& served = *PlayFabManager::TitleData().tournamentCrownsSeasonsConfig;
  if (served.is_array()) FromJson(served, seasons);
  return seasons;
}
void TournamentSeason::CheckActiveSeason() {
  const auto seasons = GetSeasonsConfig();
  const auto active = std::ranges::find_if(seasons, &SeasonConfig::IsActiveSeason);
  if (active != seasons.end()) PlayerData::Of<ActiveSeason>().currentActiveSeason = *active;
  UpdateNewSeasonData();
  CrownScrollAsset::Shared().InitAssets();
}
void TournamentSeason::UpdateNewSeasonData() {
  if (TournamentManager::IsPlayerHasData() && CurrentActiveSeason() && !IsJoinedOnCurrentSeason() &&
      !TournamentManager::IsFirstCrownExperience())
    TournamentManager::TournamentSeasonUpdate();
}

template <class T>
static OptionalText OfSeason(T field) {
  const auto& season = CurrentActiveSeason();
  return season ? OptionalText(std::invoke(field, *season)) : std::nullopt;
}
OptionalText TournamentSeason::GetSeasonId() { return OfSeason(&SeasonConfig::Id); }
OptionalText TournamentSeason::GetSeasonName() { return OfSeason(&SeasonConfig::Name); }
OptionalText TournamentSeason::GetSeasonTheme() {
  auto theme = OfSeason(&SeasonConfig::Theme);
  if (theme)
    for (auto& letter : *theme) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  return theme;
}
OptionalText TournamentSeason::GetSeasonPeriod() { return OfSeason(&SeasonConfig::GetSeasonPeriod); }

std::optional<int> TournamentSeason::GetLastSeasonCrownPoint(const std::string& seasonId) {
  const auto text = PlayFabManager::GetUserDataByKey(PLAYFAB_USERDATA_CROWN_KEY);
  std::map<std::string, SeasonCrownData> seasons;
  if (!text || text->empty() || !FromText(*text, seasons).empty()) return {};
  return seasons[seasonId].crownPoints;
}
bool TournamentSeason::IsEndSeason() {
  const auto* tournament = TournamentManager::TournamentData();
  const auto& season = CurrentActiveSeason();
  return tournament && season && season->End < SecondsOf(tournament->StartDate());
}
bool TournamentSeason::IsJoinedOnCurrentSeason() {
  return GetSeasonId().value_or("") == TournamentManager::TournamentJoinedSeason();
}
void TournamentSeason::UserJoinedToSeason() {
  if (const auto id = GetSeasonId()) PlayFabManager::SetFlag(*id, true);
}

// The key is indeed empty; the record adds whose it is.
static PlayerRecord<std::string> shownSeason{TournamentSeason::CURRENT_SEASON_KEY};
std::string TournamentSeason::CurrentSeasonID() { return *shownSeason; }
void TournamentSeason::SetCurrentSeasonID(const std::string& id) { shownSeason.Set(id); }
std::optional<bool> TournamentSeason::IsNewSeason() {
  const auto id = GetSeasonId();
  return id ? std::optional(*id != CurrentSeasonID()) : std::nullopt;
}
void TournamentSeason::SaveActiveSeason() {
  if (const auto id = GetSeasonId()) SetCurrentSeasonID(*id);
}
}
