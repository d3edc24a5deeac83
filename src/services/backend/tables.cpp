#include "services/backend/tables.hpp"

namespace services {
// What was delivered stays as it is; a change is one more step.
static const TableSteps kAccounts{
    "CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, created TEXT, name TEXT)",
    "CREATE TABLE IF NOT EXISTS identities (kind TEXT, value TEXT, player TEXT, PRIMARY KEY (kind, value))",
    "CREATE TABLE IF NOT EXISTS sessions (ticket TEXT PRIMARY KEY, player TEXT)",
    "CREATE TABLE IF NOT EXISTS data (player TEXT, key TEXT, value TEXT, updated TEXT, writer INTEGER, "
    "PRIMARY KEY (player, key))",
    "CREATE TABLE IF NOT EXISTS statistics (player TEXT, name TEXT, value INTEGER, PRIMARY KEY (player, name))",
    "CREATE TABLE IF NOT EXISTS currencies (player TEXT, code TEXT, balance INTEGER, PRIMARY KEY (player, code))",
    "CREATE TABLE IF NOT EXISTS items (id TEXT PRIMARY KEY, player TEXT, item TEXT, catalog TEXT, uses INTEGER, "
    "since TEXT, currency TEXT, price INTEGER, custom TEXT)",
    "CREATE INDEX IF NOT EXISTS itemsOfPlayer ON items (player)",
    "CREATE TABLE IF NOT EXISTS tags (player TEXT, tag TEXT, PRIMARY KEY (player, tag))",
    "CREATE TABLE IF NOT EXISTS events (player TEXT, name TEXT, body TEXT, time TEXT)",
    "CREATE TABLE IF NOT EXISTS orders (id TEXT PRIMARY KEY, player TEXT, state TEXT)",
    "CREATE TABLE IF NOT EXISTS receipts (id TEXT, player TEXT, product TEXT, PRIMARY KEY (id, player))",
    "CREATE TABLE IF NOT EXISTS clock (id INTEGER PRIMARY KEY, ahead INTEGER)",
    "CREATE TABLE IF NOT EXISTS answers (sender TEXT, number TEXT, answer TEXT, PRIMARY KEY (sender, number))",
    "ALTER TABLE items ADD COLUMN ends TEXT NOT NULL DEFAULT ''",
    "ALTER TABLE answers ADD COLUMN lasting INTEGER NOT NULL DEFAULT 0",
    "UPDATE data SET key = 'once.' || key WHERE writer = 2 AND key IN ('migrated', 'facebookLoginReward')",
    "WITH RECURSIVE paid (player, level, updated) AS (SELECT player, CAST(value AS INTEGER), updated FROM data "
    "WHERE writer = 2 AND key = 'paidLevel' UNION ALL SELECT player, level - 1, updated FROM paid WHERE level > 2) "
    "INSERT OR REPLACE INTO data SELECT player, 'once.level.' || level, 'true', updated, 2 FROM paid",
    "DELETE FROM data WHERE writer = 2 AND key = 'paidLevel'"};

std::map<std::string, TableSteps>& FeatureTables() {
  static auto& tables = *new std::map<std::string, TableSteps>;
  return tables;
}

static void BringUpToDate(engine::Database& database, const std::string& part, const TableSteps& steps) {
  auto known = database.Prepare("SELECT steps FROM versions WHERE part = ?");
  const size_t done = known.Bind(part).Step() ? size_t(known.Integer(0)) : 0;
  for (size_t i = done; i < steps.size(); ++i) database.Run(steps[i]);
  if (done < steps.size()) database.Run("INSERT OR REPLACE INTO versions VALUES (?, ?)", part, int64_t(steps.size()));
}
std::unique_ptr<engine::Database> OpenLedger(const std::filesystem::path& file) {
  std::filesystem::create_directories(file.parent_path());
  auto database = std::make_unique<engine::Database>(file);
  engine::Transaction all(*database);
  database->Run("CREATE TABLE IF NOT EXISTS versions (part TEXT PRIMARY KEY, steps INTEGER)");
  BringUpToDate(*database, "", kAccounts);
  for (auto& [feature, steps] : FeatureTables()) BringUpToDate(*database, feature, steps);
  all.Commit();
  return database;
}
}
