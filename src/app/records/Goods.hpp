#pragma once
#include "app/records/CatalogItem.hpp"

namespace cribbage {
// What a prize or a purchase brings, one kind of it.
struct Goods {
  std::string id;         // of the item, or the code of the currency
  std::string art, name;  // `name` fits the count: "Undo", "Undos"
  int64_t count = 0;
  std::string Words() const;  // "2,500 Coins", "1 Golden Hand"
};
// Coins first, equal ones counted; a parcel within the parcel is unpacked.
std::vector<Goods> GoodsIn(const CatalogItem& item);
Goods GoodsOf(const std::string& id, int64_t count);
std::string Words(const std::vector<Goods>& goods);  // "50 Coins, 1 Undo and 2 Golden Hands"
}
