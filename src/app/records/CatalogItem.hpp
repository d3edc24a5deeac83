#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace cribbage {
// What the back end's catalogue says of an item.
struct CatalogItem {
  std::string ItemId, DisplayName;
  std::map<std::string, int64_t> VirtualCurrencyPrices;
  std::vector<std::string> Tags;
};
}
