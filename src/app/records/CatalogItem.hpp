#pragma once
#include "base/archive.hpp"

namespace cribbage {
// Prices and balances by the code of their currency: "CN" coins, "ST" stars, "MT" tickets, "RM" real money, "UN" gifts.
using Currencies = std::map<std::string, int64_t>;

// What the back end's catalogue says of an item.
struct CatalogItem {
  struct BundleInfo {  // what else comes with it
    std::vector<std::string> BundledItems;
    Currencies BundledVirtualCurrencies;
    void Fields(Archive& a);
  };
  std::string ItemId, DisplayName;
  Currencies VirtualCurrencyPrices;
  std::vector<std::string> Tags;
  std::string ItemClass, CatalogVersion, Description;
  std::string CustomData;  // JSON in one of the forms of CustomData.hpp
  std::optional<BundleInfo> Bundle;
  bool HasTag(std::string_view tag) const { return std::find(Tags.begin(), Tags.end(), tag) != Tags.end(); }
  bool IsForRealMoney() const { return VirtualCurrencyPrices.contains("RM"); }
  void Fields(Archive& a);
};
}
