#include "backend/PlayFabMigrator.hpp"

#include "app/StorageManager.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabExchange.hpp"
#include "core/rules/Enums.hpp"
#include "engine/time.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
constexpr StorageManager::Names localValues = {"coinBalance",      "lmLevel",     "lmAwardedXP",       "purchases",
                                               "um_unlockedItems", "league:info", "goldenHandBalance", "cm:collected"};
constexpr GameMode kModes[] = {GameMode::Classic, GameMode::Muggins, GameMode::Shotgun};
constexpr StatisticType kCounters[] = {
    StatisticType::GameCount,    StatisticType::Forfeit, StatisticType::ForfeitDoubleSkunk,
    StatisticType::ForfeitSkunk, StatisticType::Loss,    StatisticType::LossDoubleSkunk,
    StatisticType::LossSkunk,    StatisticType::Victory, StatisticType::VictoryDoubleSkunk,
    StatisticType::VictorySkunk};

// What was played offline: results of games, each with its statistic's old key.
static int64_t WholeNumber(const Json& from, const char* name, int64_t otherwise = 0) {
  const auto found = from.find(name);
  return found != from.end() && found->is_number() ? found->get<int64_t>() : otherwise;
}
static std::string LegacyStatisticKey(GameMode mode, LeagueType league, StatisticType type) {
  return fmt::format("{}-{}-{}", Name(mode), LeagueManager::LeagueTypeToDifficulty(league), Name(type));
}
static std::string KeyOfGameEvent(const Json& event) {
  if (event.contains("key")) return event.value("key", std::string());
  return fmt::format("{}-{}-{}", event.value("gameMode", std::string()), WholeNumber(event, "difficulty"),
                     event.value("statisticType", std::string()));
}
struct OldCount {
  int64_t sum = 0, most = 0;
};
static std::map<std::string, OldCount> OldCounts() {
  std::map<std::string, OldCount> counts;
  const auto add = [&](const std::string& key, int64_t value) {
    auto& count = counts[key];
    count = {count.sum + value, std::max(count.most, value)};
  };
  const Json statistics = StorageManager::StatisticsObject();
  for (auto& [key, value] : statistics.items())
    if (value.is_number()) add(key, value.get<int64_t>());
  for (auto& event : StorageManager::PendingAppEvents())
    Guarded("an old result", [&] {
      if (event.Type() == "Game") add(KeyOfGameEvent(event.properties), WholeNumber(event.properties, "value", 1));
    });
  return counts;
}
static void AddStatistics(Json& parameters) {
  Json counters = Json::array(), highScores = Json::array();
  auto counts = OldCounts();
  const auto add = [&](Json& to, GameMode mode, LeagueType league, StatisticType type) {
    const auto& old = counts[LegacyStatisticKey(mode, league, type)];
    if (const auto value = type == StatisticType::BestHand ? old.most : old.sum; value > 0)
      to.push_back({{"key", StatisticsManager::StatisticKey(mode, league, type)}, {"value", value}});
  };
  for (GameMode mode : kModes)
    for (int league = int(LeagueType::Coal); league <= int(LeagueType::AdamantineIII); ++league) {
      for (StatisticType type : kCounters) add(counters, mode, LeagueType(league), type);
      add(highScores, mode, LeagueType(league), StatisticType::BestHand);
    }
  if (!counters.empty()) parameters["statistics"] = counters;
  if (!highScores.empty()) parameters["highScores"] = highScores;
}

namespace {
struct OldSession {
  Utc date{};
  int64_t count = 1;
};
}
// "2016-05-01 08:30:00", on a clock of 12 hours.
static Utc OldDate(const std::string& text) {
  std::string iso = text;
  if (iso.size() > 10) iso[10] = 'T';
  Utc date;
  return FromIso(iso, date) ? date : engine::TheClock().UtcNow();
}
static void AddSessions(Json& parameters) {
  Json list = Json::array();
  const auto add = [&](const OldSession& s) { list.push_back({{"date", ToIso(s.date)}, {"count", s.count}}); };
  if (const auto count = WholeNumber(StorageManager::SessionsObject(), "count"); count > 0)
    add({engine::TheClock().UtcNow(), count});
  std::optional<OldSession> earliest, latest;
  for (auto& event : StorageManager::PendingAppEvents()) {
    if (event.Type() != "Session") continue;
    const OldSession session{OldDate(event.properties.value("date", std::string())),
                             WholeNumber(event.properties, "count", 1)};
    if (!earliest)
      earliest = session;
    else if (!latest) {
      latest = session;
      if (latest->date < earliest->date) std::swap(earliest, latest);
    } else if (session.date > latest->date)
      latest->date = session.date, latest->count += session.count;
    else
      earliest->date = std::min(earliest->date, session.date), earliest->count += session.count;
  }
  if (earliest) add(*earliest);
  if (latest) add(*latest);
  if (!list.empty()) parameters["sessions"] = list;
}

static void AddLeague(Json& parameters) {
  const Json* kept = StorageManager::LocalValue("league:info");
  if (!kept || !kept->is_string()) return;
  LogDebug("league:info {}", kept->dump());
  const auto json = ParseJson(kept->get<std::string>());
  LeagueInfo info;
  if (!json || !json->is_object() || !FromJson(*json, info).empty())
    return LogError("the old league can't be read: {}", kept->dump());
  const League* league = info.current();
  const LeagueType type = league ? league->type : LeagueType::Coal;
  parameters["league"] = {{"medals", info.medalCount}, {"type", Name(type)}, {"leagueIndex", int(type)}};
}
static std::vector<std::string> OldList(const char* name) {
  const Json* kept = StorageManager::LocalValue(name);
  std::vector<std::string> ids;
  const bool isText = kept && kept->is_string();  // challenges were kept as a text that holds the list
  if (!kept || !(isText ? FromText(kept->get<std::string>(), ids) : FromJson(*kept, ids)).empty()) return {};
  return PlayFabExchange::EachOnce(ids);
}
static int64_t OldNumber(const char* name, int64_t otherwise) {
  const Json* kept = StorageManager::LocalValue(name);
  return kept && kept->is_number() ? kept->get<int64_t>() : otherwise;
}

bool PlayFabMigrator::IsMigrationRequired() {
  return StorageManager::IsReady() &&
         (StorageManager::HasLocalValues(localValues) || !StorageManager::PendingAppEvents().empty() ||
          !StorageManager::SessionsObject().empty() || !StorageManager::StatisticsObject().empty());
}
std::optional<Json> PlayFabMigrator::GetMigrationParameters() {
  if (!IsMigrationRequired()) return std::nullopt;
  Json parameters = Json::object();
  AddStatistics(parameters), AddSessions(parameters), AddLeague(parameters);
  if (StorageManager::HasLocalValues({"lmLevel", "lmAwardedXP"}))
    parameters["level"] = {{"level", OldNumber("lmLevel", 1)}, {"xp", OldNumber("lmAwardedXP", 0)}};
  auto unlocks = OldList("um_unlockedItems");
  if (StorageManager::LocalFlag("gh_unlocked")) unlocks.push_back("locked.goldenhand");
  if (!unlocks.empty()) parameters["unlocks"] = unlocks;
  if (const auto purchases = OldList("purchases"); !purchases.empty()) parameters["purchases"] = purchases;
  if (const auto collected = OldList("cm:collected"); !collected.empty()) parameters["challenges"] = collected;
  parameters["coins"] = OldNumber("coinBalance", 0);
  parameters["goldenHands"] = OldNumber("goldenHandBalance", 0);
  return parameters;
}
void PlayFabMigrator::CompleteMigration() {
  StorageManager::ClearLocalValues(localValues);
  StorageManager::ClearStatisticsObject(), StorageManager::ClearSessionsObject();
  StorageManager::ClearPendingAppEvents();
}
}
