#include "app/records/Goods.hpp"

#include "tests/backend/account.hpp"

namespace cribbage {
static CatalogItem Parcel(const char* id, std::vector<std::string> items, Currencies currencies = {}) {
  CatalogItem item;
  item.ItemId = id;
  item.Bundle = {.BundledItems = std::move(items), .BundledVirtualCurrencies = std::move(currencies)};
  return item;
}
static CatalogItem Named(const char* id, const char* name, const char* look = "") {
  CatalogItem item;
  item.ItemId = id, item.DisplayName = name, item.CustomData = look;
  return item;
}

TEST(Goods, SayWhatAPrizeIs) {
  PlayFabDataStore::SetDefaultCatalog({Parcel("three undos", {"powerup.undo", "powerup.undo", "powerup.undo"}),
                                       Parcel("endless", {"endless", "golden.hand"}),
                                       Named("avatar.fox", "Fox", R"({"standardSpriteID": "avatar-Fox"})")});
  const std::tuple<const char*, CatalogItem, const char*> rows[] = {
      {"one good", Named("golden.hand", "whatever"), "1 Golden Hand"},
      {"coins", Parcel("", {}, {{"CN", 2500}}), "2,500 Coins"},
      {"coins first, equal ones counted",
       Parcel("", {"powerup.undo", "golden.hand", "powerup.undo"}, {{"AA", 1}, {"CN", 50}}),
       "50 Coins, 1 AA, 2 Undos and 1 Golden Hand"},
      {"a parcel in the parcel", Parcel("", {"three undos", "powerup.undo"}), "4 Undos"},
      {"what only the catalogue knows", Parcel("", {"avatar.fox"}), "1 Fox"},
      {"an empty one", Parcel("empty", {}), ""},
  };
  for (auto& [name, item, expected] : rows) EXPECT_EQ(Words(GoodsIn(item)), expected) << name;
  EXPECT_EQ(GoodsIn(Parcel("", {"avatar.fox"})).front().art, "avatar-Fox");
  EXPECT_FALSE(GoodsIn(Parcel("", {"endless"})).empty());
}
}
