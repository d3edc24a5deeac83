#include "services/desk/account.hpp"

// Each question costs a way to the database and back, so that what belongs together is read at once.
namespace services {
Holdings& Account::Held() const {
  const auto [at, isNew] = ledger.held.try_emplace(id);
  auto& held = at->second;
  if (!isNew) return held;
  enum { AValue, AStatistic, ACurrency, ATag };
  auto rows = Database().Prepare(
      "SELECT 0, key, value, updated, writer FROM data WHERE player = ?1 UNION ALL "
      "SELECT 1, name, '', '', value FROM statistics WHERE player = ?1 UNION ALL "
      "SELECT 2, code, '', '', balance FROM currencies WHERE player = ?1 UNION ALL "
      "SELECT 3, tag, '', '', 0 FROM tags WHERE player = ?1");
  for (rows.Bind(id); rows.Step();) switch (rows.Integer(0)) {
      case AValue: held.values[rows.Text(1)] = {rows.Text(2), rows.Text(3), rows.Integer(4)}; break;
      case AStatistic: held.statistics[rows.Text(1)] = rows.Integer(4); break;
      case ACurrency: held.currencies[rows.Text(1)] = rows.Integer(4); break;
      case ATag: held.tags.insert(rows.Text(1)); break;
    }
  return held;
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
