#pragma once
#include <functional>
#include <map>
#include <vector>

#include "app/Service.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
// What the back end's catalogue says of an item.
struct CatalogItem {
  std::string ItemId, DisplayName;
  std::map<std::string, int64_t> VirtualCurrencyPrices;
  std::vector<std::string> Tags;
};
struct PurchaseResult {
  bool isSuccess = false;
  std::string ErrorMessage;
};

// Sells items for coins.
// FIXME: without a catalogue nothing can be bought; shotgun belongs to everybody.
class PurchaseManager : public ReadyService {
 public:
  using ItemHandler = std::function<void(const CatalogItem*)>;
  static bool IsPurchasable(GameMode mode) { return mode == GameMode::Muggins || mode == GameMode::Shotgun; }
  static bool IsPurchased(GameMode mode) { return mode == GameMode::Shotgun; }
  static std::string GetPurchaseIdentifier(GameMode mode) { return "game." + std::string(Name(mode)); }
  static void GetCatalogItem(const std::string&, const ItemHandler& handler) { handler(nullptr); }
  static bool IsDiscountedItem(const CatalogItem* item) {
    return item && std::find(item->Tags.begin(), item->Tags.end(), "Discounted") != item->Tags.end();
  }
  static int64_t CostForQuantity(const CatalogItem* item, int64_t quantity) {
    const auto price = item ? item->VirtualCurrencyPrices.find("CN") : std::map<std::string, int64_t>::const_iterator();
    return item && price != item->VirtualCurrencyPrices.end() ? price->second * quantity : -1;
  }
  static void Purchase(const std::string&, int64_t, std::string_view, std::string_view,
                       const std::function<void(PurchaseResult)>& handler) {
    handler({false, "The product you selected is currently unavailable"});
  }
};
}
