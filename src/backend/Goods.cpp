#include "app/records/Goods.hpp"

#include "app/records/CustomData.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabDataStore.hpp"

namespace cribbage {
namespace {
struct Kind {
  const char *id, *art, *one, *many;
};
constexpr Kind kKinds[] = {{"CN", "coin", "Coin", "Coins"},
                           {"ST", "star", "Star", "Stars"},
                           {"MT", "TicketIcon", "Ticket", "Tickets"},
                           {"golden.hand", "GolderHandCenteredIcon", "Golden Hand", "Golden Hands"},
                           {"powerup.undo", "UndoIconCentered", "Undo", "Undos"},
                           {"powerup.pointDoubler", "PointDoublerCenteredIcon", "Point Doubler", "Point Doublers"},
                           {"powerup.discardHint", "DiscardHintCenteredIcon", "Discard Hint", "Discard Hints"},
                           {"powerup.moveHint", "token-hint", "Move Hint", "Move Hints"}};
constexpr int kDeepestParcel = 4;  // one that holds itself must have an end

void Add(std::vector<Goods>& all, const std::string& id, int64_t count) {
  const auto known = std::find_if(all.begin(), all.end(), [&](auto& one) { return one.id == id; });
  if (known == all.end())
    all.push_back({.id = id, .count = count});
  else
    known->count += count;
}
void Unpack(const CatalogItem& item, std::vector<Goods>& all, int depth = 0) {
  if (!item.Bundle || depth > kDeepestParcel) return Add(all, item.ItemId, 1);
  for (auto& [code, amount] : item.Bundle->BundledVirtualCurrencies) Add(all, code, amount);
  for (auto& id : item.Bundle->BundledItems) {
    const auto* inside = PlayFabDataStore::GetItemFromDefaultCatalog(id);
    inside ? Unpack(*inside, all, depth + 1) : Add(all, id, 1);
  }
}
}

Goods GoodsOf(const std::string& id, int64_t count) {
  const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds), [&](auto& one) { return id == one.id; });
  if (kind != std::end(kKinds)) return {id, kind->art, count == 1 ? kind->one : kind->many, count};
  Goods goods{id, "gift", id, count};
  if (const auto* item = PlayFabDataStore::GetItemFromDefaultCatalog(id)) {
    if (!item->DisplayName.empty()) goods.name = item->DisplayName;
    const auto look = RewardCustomData::Parse(item->CustomData);
    if (look && !look->standardSpriteID.empty()) goods.art = look->standardSpriteID;
  }
  return goods;
}
std::vector<Goods> GoodsIn(const CatalogItem& item) {
  std::vector<Goods> all;
  Unpack(item, all);
  std::stable_partition(all.begin(), all.end(), [](auto& one) { return one.id == "CN"; });
  for (auto& one : all) one = GoodsOf(one.id, one.count);
  return all;
}

std::string Goods::Words() const { return FormatText("{0:N0} {1}", {count, name}); }
std::string Words(const std::vector<Goods>& goods) {
  std::string text;
  for (size_t i = 0; i < goods.size(); ++i)
    text += (i == 0 ? "" : i + 1 < goods.size() ? ", " : " and ") + goods[i].Words();
  return text;
}
}
