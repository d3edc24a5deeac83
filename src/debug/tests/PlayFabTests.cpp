/*
 * Holds two kinds of tests. Migrate runs a table of cases that write old progress through
 * ParseMigrationTestSupport, look at the parameters PlayFabMigrator makes of it, and throw on a
 * mismatch. The other methods call operations of the account and log values for a person to
 * compare, often once before and once after a sync. The cases share the device's storage, so the
 * migration is completed before each one: their exact key counts depend on a clean start.
 */
#include "debug/tests/PlayFabTests.hpp"

#include "app/PlayFabSessions.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/PlayFabMigrator.hpp"
#include "core/rules/GameBoard.hpp"
#include "debug/TabPanel.hpp"
#include "debug/tests/ParseMigrationTestSupport.hpp"
#include "debug/tests/TestScene.hpp"
#include "engine/time.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
REGISTER(PlayFabTests)
TEST_SCENE(backend, "migrates old progress, and tries the account's operations") { engine::Open<PlayFabTests>(); }
using Old = ParseMigrationTestSupport;

namespace {
// Throwing ends the case at its first mismatch, and Migrate turns the text into an entry of its
// result. The arguments are evaluated even when the condition holds; only the formatting waits for
// a failure.
template <class... A>
void Assert(bool condition, fmt::format_string<const A&...> message, const A&... arguments) {
  if (!condition) throw std::runtime_error(fmt::format(message, arguments...));
}
// Checks that the migrator notices the progress just written. It has to come before
// CompleteMigration, after which nothing should be left to notice.
void MustBeMigrated(const char* after) {
  Assert(PlayFabMigrator::IsMigrationRequired(), "Migration not required after {}", after);
}
void MustBeMigratedNoMore() {
  PlayFabMigrator::CompleteMigration();
  Assert(!PlayFabMigrator::IsMigrationRequired(), "Migration required after a 'completion'");
}

// What the back end would be told.
class Parameters {
 public:
  // Having no parameters at all is treated as an empty object, so it fails through the count.
  // Every top-level key counts, and the two balances are among them: a case that adds one kind of
  // progress expects 3.
  explicit Parameters(size_t count) : all(PlayFabMigrator::GetMigrationParameters().value_or(Json::object())) {
    Assert(all.size() == count, "Invalid key count: {}", all.dump());
  }
  const Json& Has(const char* name) const {
    Assert(all.contains(name), "Missing '{}' key: {}", name, all.dump());
    return all[name];
  }
  // Both balances must be present even if the case never set them; then they are expected as 0 and
  // not as missing.
  void HasBalances(int64_t coins, int64_t hands) const {
    Assert(Has("coins") == coins, "Coin count {} expected, {} found", coins, all["coins"].dump());
    Assert(Has("goldenHands") == hands, "Golden hand count {} expected, {} found", hands, all["goldenHands"].dump());
  }
  void HasStatistic(const char* key, int value) const {
    Assert(all.contains("statistics"), "Missing 'statistics' parameter");
    // Looked up once and tested in two steps, so that a missing entry and a wrong value give
    // different messages.
    const auto found = Find("statistics", key);
    Assert(!found.is_null(), "Statistic '{}' not found in {}", key, all["statistics"].dump());
    Assert(found == value, "Unexpected statistic value. Expected {}, Found {}", value, found.dump());
  }
  void HasHighScore(const char* key, int value) const {
    Assert(all.contains("highScores"), "Missing 'highScores' parameter");
    Assert(all["highScores"].is_array(), "Could not convert highScores to list: {}", all["highScores"].dump());
    const auto found = Find("highScores", key);
    Assert(!found.is_null(), "High Score stat '{}' not found in {}", key, all["highScores"].dump());
    Assert(found == value, "Unexpected high score value. Expected {}, Found {}", value, found.dump());
  }

 private:
  // The lists hold objects with a key and a value, and the first match wins. Null stands for no
  // match, so an entry whose value is null would be reported as missing as well.
  Json Find(const char* list, const char* key) const {
    for (auto& entry : all[list])
      if (entry["key"] == key) return entry["value"];
    return nullptr;
  }
  // Being const, it can't gain a key through a look-up, which would upset the count that the
  // constructor checked.
  const Json all;
};

void TestUnlocks_1() {
  Old::AddUnlocks({"locked.shotgun", "locked.muggins"});
  MustBeMigrated("unlock");
  const Parameters parameters(3);
  parameters.Has("unlocks");
  parameters.HasBalances(0, 0);
}
// Balances alone make no third key, hence the count of 2.
void TestCurrencies_1() {
  Old::SetCoinBalance(1), Old::SetGoldenHands(2);
  Parameters(2).HasBalances(1, 2);
}
void TestLeagues_1() {
  Old::SetCoinBalance(10), Old::SetGoldenHands(21);
  Old::SetLegacyLeagueInfo(LeagueType::Bronze, 1);
  const Parameters parameters(3);
  parameters.Has("league");
  parameters.HasBalances(10, 21);
  MustBeMigratedNoMore();
}
// Difficulties were counted from 0, which is Coal.
void TestStatistics_1() {
  // The number must come back as a name: 5 written here is looked for as Diamond below, and 6 as
  // Plutonium. In the same way the best hands at 1, 2 and 3 are looked for as Bronze, Silver and
  // Gold.
  Old::RecordGameStatistics(GameMode::Classic, 5, StatisticType::Loss);
  Old::RecordGameStatistics(GameMode::Muggins, 6, StatisticType::VictorySkunk);
  Old::RecordGameStatistics(GameMode::Shotgun, 6, StatisticType::VictoryDoubleSkunk);
  // Two hands for the same key: the 4 has to replace the 3, and the high score below expects 4.
  Old::RecordHandCount(GameMode::Classic, 1, 3), Old::RecordHandCount(GameMode::Classic, 1, 4);
  Old::RecordHandCount(GameMode::Muggins, 2, 5), Old::RecordHandCount(GameMode::Shotgun, 3, 6);
  // The four are coins, goldenHands, statistics and highScores. Best hands are looked for in the
  // last of these, and results and game counts in the third.
  const Parameters parameters(4);
  for (auto* key :
       {"Classic-Diamond-GameCount", "Classic-Diamond-Loss", "Muggins-Plutonium-GameCount",
        "Muggins-Plutonium-VictorySkunk", "Shotgun-Plutonium-GameCount", "Shotgun-Plutonium-VictoryDoubleSkunk"})
    parameters.HasStatistic(key, 1);
  parameters.HasHighScore("Classic-Bronze-BestHand", 4);
  parameters.HasHighScore("Muggins-Silver-BestHand", 5);
  parameters.HasHighScore("Shotgun-Gold-BestHand", 6);
  parameters.HasBalances(0, 0);
  MustBeMigratedNoMore();
}
void TestSessions_1() {
  using namespace std::chrono;
  const auto now = [](int times) {
    for (; times > 0; --times) Old::RecordSessionStart();
  };
  // Old dates are written out of order and mixed with sessions of the present moment, 12 in all (2
  // + 3 + 2 + 5). Only the presence of the key is checked, not what it holds.
  Old::RecordSessionStart(sys_days(2016y / January / 10)), Old::RecordSessionStart(sys_days(2016y / January / 1));
  now(3);
  Old::RecordSessionStart(sys_days(2016y / August / 10)), Old::RecordSessionStart(sys_days(2016y / April / 1));
  now(5);
  MustBeMigrated("sessions");
  const Parameters parameters(3);
  parameters.Has("sessions");
  parameters.HasBalances(0, 0);
}
void TestLevels_1() {
  // Two old values that end up in one object: level and xp share the key "level", which with the
  // balances makes 3.
  Old::SetLegacyLevel(2), Old::SetLegacyAwardedXP(100);
  MustBeMigrated("levels");
  const Parameters parameters(3);
  const Json level = parameters.Has("level");
  Assert(level["level"] == 2, "Invalid level found. Expected {}. Found {}", 2, level["level"].dump());
  Assert(level["xp"] == 100, "Invalid XP found. Expected {}. Found {}", 100, level["xp"].dump());
  parameters.HasBalances(0, 0);
}
void TestPurchases_1() {
  Old::AddPurchases({"game.Muggins"});
  MustBeMigrated("purchases");
  const Parameters parameters(3);
  parameters.Has("purchases");
  parameters.HasBalances(0, 0);
}
void TestChallenges_1() {
  // Challenges are the one list stored as text, so this case also shows that the migrator can find
  // them in that form.
  Old::AddChallenges({"challenge-S1"});
  MustBeMigrated("challenges");
  const Parameters parameters(3);
  parameters.Has("challenges");
  parameters.HasBalances(0, 0);
}
}

std::vector<std::string> PlayFabTests::Migrate() {
  static constexpr std::pair<const char*, void (*)()> tests[] = {
      {"TestUnlocks_1", TestUnlocks_1},       {"TestCurrencies_1", TestCurrencies_1}, {"TestLeagues_1", TestLeagues_1},
      {"TestStatistics_1", TestStatistics_1}, {"TestSessions_1", TestSessions_1},     {"TestLevels_1", TestLevels_1},
      {"TestPurchases_1", TestPurchases_1},   {"TestChallenges_1", TestChallenges_1}};
  std::vector<std::string> failed;
  // The try is the body of the loop, so a case that throws is noted and the next one still runs.
  for (auto& [name, test] : tests) try {
      // Needed even though each case ends with the same call: a case that threw never got there,
      // and its progress would spoil the key count of the next. For the first case it removes what
      // the device already had.
      PlayFabMigrator::CompleteMigration();
      Assert(!PlayFabMigrator::IsMigrationRequired(), "Migration required after a reset");
      test();
      PlayFabMigrator::CompleteMigration();
      LogInfo("<color=green>{} succeded</color>", name);
    } catch (const std::exception& error) {
      failed.push_back(fmt::format("{} failed: {}", name, error.what()));
      LogError("{}", failed.back());
    }
  return failed;
}

void PlayFabTests::Created() {
  PresentableCanvas::Created();
  BindKeys(*this);
}
void PlayFabTests::RunTests() {
  LogInfo("LogStatistics:");
  PlayFabManager::IncrementStatistic("Gold-win", 1);
}
void PlayFabTests::Reset() {
  PlayFabManager::Reset([] { LogInfo("Reset complete"); });
}
void PlayFabTests::TestSessions() {
  const auto count = PlayFabSessions::sessionCount();
  PlayFabSessions::RecordSession(engine::TheClock().UtcNow());
  // The old count is captured by value, while the new one is read at each call. The first call
  // tells what recording changed at once, the second what stands after the sync.
  const auto tell = [count] { LogInfo("Count: {}, newCount: {}", count, PlayFabSessions::sessionCount()); };
  tell();
  PlayFabManager::Sync(tell);
}
void PlayFabTests::TestCoins() {
  LogInfo("Coins: {}", PlayFabManager::CoinBalance());
  PlayFabManager::LogCoinReward("DebugConsole", 10);
  PlayFabManager::Sync();
}
void PlayFabTests::TestStats() {
  using S = StatisticsManager;
  const auto tell = [] {
    constexpr auto mode = GameMode::Classic;
    LogInfo("games: {}, won: {}, lost: {}, best hand: {}", S::GetCompletedGameCount(mode),
            S::GetWinLossStatistic(mode, 1, true), S::GetWinLossStatistic(mode, 1, false),
            S::GetStatistic(mode, 1, StatisticType::BestHand));
  };
  tell();
  const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
  // The scores are set by hand so that a game can end without being played. 121 points win at
  // cribbage, so the second score wins by 2. The game is ended before it is recorded, and the
  // statistics are read on both sides of that.
  board->currentScores = {119, 121};
  board->EndGame();
  S::RecordGameStatistics(*board);
  tell();
  PlayFabManager::Sync(tell);
}
void PlayFabTests::TestChallenges() {
  PlayFabManager::CompleteChallenge("thisIsAChallenge");
  const auto tell = [] { LogInfo("medals: {}", PlayFabManager::LeagueInfo().medalCount); };
  tell();
  // Logged again after the sync, so the medals known at once can be compared with those the
  // account has afterwards.
  PlayFabManager::Sync(tell);
}
void PlayFabTests::TestPurchases() { LogError("Not implemented"); }
void PlayFabTests::TestUnlocks() { LogError("Not implemented"); }
}
