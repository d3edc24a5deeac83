/*
 * Puts old progress into the local storage, so that a migration has something to find. Balances,
 * levels and id lists are local values under the old keys, while sessions and game results are app
 * events. The form matters as much as the key: purchases and unlocks are arrays, but challenges
 * are a text that contains one. RecordHandCount leans on GetHighScore, which looks at stored
 * statistics and pending events together.
 */
#include "debug/tests/ParseMigrationTestSupport.hpp"

#include "app/AppController.hpp"
#include "app/StorageManager.hpp"
#include "app/records/LeagueInfo.hpp"
#include "engine/time.hpp"

namespace cribbage {
using Support = ParseMigrationTestSupport;
constexpr auto kOldPurchases = "purchases", kOldUnlocks = "um_unlockedItems", kOldChallenges = "cm:collected",
               kOldCoins = "coinBalance";

// A value that is missing or isn't an array counts as an empty list, so the callers can append to
// the result without checking.
static Support::Ids OldIds(const char* name) {
  const Json* kept = StorageManager::LocalValue(name);
  Support::Ids ids;
  if (kept && kept->is_array()) FromJson(*kept, ids);
  return ids;
}
// Appends without looking for duplicates: an id that is added twice is kept twice, unlike in
// AddUnlocks.
void Support::AddPurchases(const Ids& ids) {
  auto all = OldIds(kOldPurchases);
  all.insert(all.end(), ids.begin(), ids.end());
  StorageManager::SetLocalValue(kOldPurchases, all);
}
void Support::AddUnlocks(const Ids& itemIds) {
  auto all = OldIds(kOldUnlocks);
  // The search covers the list as it grows, so an id that occurs twice within itemIds is also
  // stored only once.
  for (auto& id : itemIds)
    if (std::ranges::find(all, id) == all.end()) all.push_back(id);
  StorageManager::SetLocalValue(kOldUnlocks, all);
}
// OldIds reads a null as an empty list, so AddUnlocks starts afresh after this.
void Support::ClearUnlockedItems() { StorageManager::SetLocalValue(kOldUnlocks, nullptr); }
void Support::AddChallenges(const Ids& ids) {  // as a text that holds the list
  const Json* kept = StorageManager::LocalValue(kOldChallenges);
  Ids all;
  // Only a text is parsed. Anything else is treated as no challenges, and the line that stores the
  // list replaces it.
  if (kept && kept->is_string()) FromText(kept->get<std::string>(), all);
  all.insert(all.end(), ids.begin(), ids.end());
  StorageManager::SetLocalValue(kOldChallenges, ToText(all));
}
void Support::SetLegacyLeagueInfo(LeagueType leagueType, int medals) {
  StorageManager::SetLocalValue("league:info", ToText(LeagueInfo(leagueType, medals), TaggedForm));
}

int64_t Support::coinBalance() {
  if (!StorageManager::HasLocalValues({kOldCoins})) SetCoinBalance(AppController::StartingCoinBalance);
  return StorageManager::LocalValue<int64_t>(kOldCoins);
}
void Support::SetCoinBalance(int64_t coins) { StorageManager::SetLocalValue(kOldCoins, coins); }
void Support::SetGoldenHands(int hands) { StorageManager::SetLocalValue("goldenHandBalance", hands); }
void Support::SetLegacyLevel(int level) { StorageManager::SetLocalValue("lmLevel", level); }
void Support::SetLegacyAwardedXP(int64_t points) { StorageManager::SetLocalValue("lmAwardedXP", points); }

void Support::RecordSessionStart() { RecordSessionStart(engine::TheClock().UtcNow()); }
void Support::RecordSessionStart(Utc date) {
  // The first 19 characters leave out fractions and the time zone, and the T at index 10 becomes a
  // space: 2016-01-10T00:00:00Z turns into "2016-01-10 00:00:00".
  auto text = base::ToIso(date).substr(0, 19);
  text[10] = ' ';
  StorageManager::AddAppEvent({{{"type", "Session"}, {"date", text}}});
}

// The difficulty goes in as a number, as in "Classic-1-BestHand". Writing and searching both build
// the key here, so a change of the format keeps them in step.
static std::string OldGameKey(GameMode mode, int difficulty, StatisticType type) {
  return fmt::format("{}-{}-{}", Name(mode), difficulty, Name(type));
}
static void AddGameEvent(GameMode mode, int difficulty, StatisticType type, int value) {
  StorageManager::AddAppEvent({{{"type", "Game"},
                                {"gameMode", Name(mode)},
                                {"difficulty", difficulty},
                                {"statisticType", Name(type)},
                                {"value", value},
                                {"key", OldGameKey(mode, difficulty, type)}}});
}
static bool IsGameEvent(const AppEvent& event, const std::string& key) {
  return event.Type() == "Game" && event.properties.value("key", "") == key;
}
// One finished game makes two events of value 1, one for its result and one for the number of
// games.
void Support::RecordGameStatistics(GameMode gameMode, int difficulty, StatisticType statisticType) {
  AddGameEvent(gameMode, difficulty, statisticType, 1);
  AddGameEvent(gameMode, difficulty, StatisticType::GameCount, 1);
}
int Support::GetHighScore(const std::string& key) {
  // The stored statistic, or 0 without one, is where the search starts, and pending events can
  // only raise it: 4 stored with events of 3 and 6 gives 6.
  int best = StorageManager::StatisticsObject().value(key, 0);
  Guarded("old high score", [&] {
    for (auto& event : StorageManager::PendingAppEvents())
      if (IsGameEvent(event, key)) best = std::max(best, event.properties.value("value", 0));
  });
  return best;
}
void Support::RecordHandCount(GameMode gameMode, int difficulty, int count) {
  // Raised before the key is built, so that the key and the new event agree: difficulty 0 is
  // recorded as 1.
  difficulty = std::max(difficulty, 1);
  const auto key = OldGameKey(gameMode, difficulty, StatisticType::BestHand);
  // A hand that only equals the best changes nothing.
  if (GetHighScore(key) >= count) return;
  // Earlier events of this key go before the new one is added, so a single best hand is pending
  // for it: after counts of 3 and then 4, only the 4 is left.
  StorageManager::RemoveAppEvents([&](const AppEvent& event) { return IsGameEvent(event, key); });
  AddGameEvent(gameMode, difficulty, StatisticType::BestHand, count);
}
}
