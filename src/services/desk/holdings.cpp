#include "services/desk/identities.hpp"

// Each question costs a way to the database and back, so that what belongs together is read at once.
namespace services {
enum Row { AValue, AStatistic, ACurrency, ATag, AName, AnAnswer, AClock };
static const std::string kHoldings =
    "SELECT 0, key, value, updated, writer FROM data WHERE player = (SELECT player FROM caller) AND key < 'once.' "
    "UNION ALL "
    "SELECT 0, key, value, updated, writer FROM data WHERE player = (SELECT player FROM caller) AND key >= 'once/' "
    "UNION ALL "
    "SELECT 1, name, '', '', value FROM statistics WHERE player = (SELECT player FROM caller) UNION ALL "
    "SELECT 2, code, '', '', balance FROM currencies WHERE player = (SELECT player FROM caller) UNION ALL "
    "SELECT 3, tag, '', '', 0 FROM tags WHERE player = (SELECT player FROM caller) UNION ALL "
    "SELECT 4, id, created, name, 0 FROM players WHERE id = (SELECT player FROM caller)";

// There is more and more of it, so that it is only asked for by its name.
bool Account::Once(const std::string& what) {
  const auto key = std::string(kOnce) + what;
  if (Database().Prepare("SELECT 1 FROM data WHERE player = ? AND key = ?").Bind(id, key).Step()) return false;
  Database().Run("INSERT INTO data (player, key, value, updated, writer) VALUES (?, ?, 'true', ?, ?)", id, key,
                 engine::ToIso(Now()), int(Writer::Hidden));
  return true;
}

static void Read(Holdings& held, const engine::Statement& row) {
  switch (row.Integer(0)) {
    case AValue: held.values[row.Text(1)] = {row.Text(2), row.Text(3), row.Integer(4)}; break;
    case AStatistic: held.statistics[row.Text(1)] = row.Integer(4); break;
    case ACurrency: held.currencies[row.Text(1)] = row.Integer(4); break;
    case ATag: held.tags.insert(row.Text(1)); break;
    case AName: held.created = row.Text(2), held.name = row.Text(3); break;
  }
}
Holdings& Account::Held() const {
  const auto [at, isNew] = ledger.held.try_emplace(id);
  if (!isNew) return at->second;
  static const auto question = "WITH caller (player) AS (SELECT CAST(? AS TEXT)) " + kHoldings;
  auto rows = Database().Prepare(question.c_str());
  for (rows.Bind(id); rows.Step();) Read(at->second, rows);
  return at->second;
}

Arrival Receive(Ledger& ledger, const BackendRequest& request, const std::string& sender) {
  static const auto question =
      "WITH caller (player) AS (SELECT player FROM tickets WHERE hash = ? AND ends > ?) " + kHoldings +
      " UNION ALL SELECT 5, answer, '', '', 0 FROM answers WHERE sender = COALESCE((SELECT player FROM caller), ?) AND "
      "number = ? UNION ALL SELECT 6, '', '', '', ahead FROM clock";
  Arrival arrival;
  Holdings held;
  auto rows = ledger.database.Prepare(question.c_str());
  for (rows.Bind(sender.empty() ? HashOf(request.ticket) : "", InSeconds(ledger.now), sender, request.number);
       rows.Step();) {
    Read(held, rows);
    switch (rows.Integer(0)) {
      case AName: arrival.player = rows.Text(1); break;
      case AnAnswer: arrival.answer = rows.Text(1); break;
      case AClock: arrival.ahead = rows.Integer(4); break;
    }
  }
  if (!arrival.player.empty()) ledger.held[arrival.player] = std::move(held);
  return arrival;
}

std::vector<Holdings::Item>& Account::Items() const {
  auto& items = Held().items;
  if (items) return *items;
  items.emplace();
  auto rows = Database().Prepare(
      "SELECT id, item, catalog, since, currency, custom, ends, uses, price, number FROM items WHERE player = ? ORDER "
      "BY number, since, id");
  for (rows.Bind(id); rows.Step();)
    items->push_back({rows.Text(0), rows.Text(1), rows.Text(2), rows.Text(3), rows.Text(4), rows.Text(5), rows.Text(6),
                      rows.Integer(7), rows.Integer(8), rows.Integer(9)});
  return *items;
}
const Holdings::Item* Account::Find(const std::string& instance) const {
  const auto found = std::ranges::find(Items(), instance, &Holdings::Item::id);
  return found == Items().end() ? nullptr : &*found;
}
void Account::Keep(const Holdings::Item& item) {
  const auto before = std::ranges::find(Items(), item.id, &Holdings::Item::id);
  before == Items().end() ? Items().push_back(item) : void(*before = item);
  Database().Run(
      "INSERT INTO items (id, player, item, catalog, since, currency, custom, ends, uses, price, number) VALUES (?, ?, "
      "?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO UPDATE SET since = excluded.since, currency = excluded.currency, "
      "ends = excluded.ends, uses = excluded.uses, price = excluded.price",
      item.id, id, item.item, item.catalog, item.since, item.currency, item.custom, item.ends, item.uses, item.price,
      item.number);
}
void Account::Take(const std::string& instance) {
  if (!Find(instance)) return;
  std::erase_if(Items(), [&](auto& item) { return item.id == instance; });
  Database().Run("DELETE FROM items WHERE player = ? AND id = ?", id, instance);
}
}
