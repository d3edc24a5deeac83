#pragma once
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "app/Service.hpp"
#include "app/records/CatalogItem.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
struct PurchaseResult {
  bool isSuccess = false;
  std::string ErrorMessage;
};

// Sells items for coins.
// FIXME: the catalogue is empty and purchases last as long as the process, until the back end keeps both; shotgun
// belongs to everybody.
class PurchaseManager : public ReadyService {
 public:
  using ItemHandler = std::function<void(const CatalogItem*)>;
  static inline std::vector<CatalogItem> catalog;
  static inline std::set<std::string> purchased{"game.Shotgun"};

  static bool IsPurchasable(GameMode mode) { return mode == GameMode::Muggins || mode == GameMode::Shotgun; }
  static bool IsPurchased(GameMode mode) { return purchased.contains(GetPurchaseIdentifier(mode)); }
  static std::string GetPurchaseIdentifier(GameMode mode) { return "game." + std::string(Name(mode)); }
  static void GetCatalogItem(const std::string& id, const ItemHandler& handler);
  static bool IsDiscountedItem(const CatalogItem* item);
  static int64_t CostForQuantity(const CatalogItem* item, int64_t quantity);  // below 0: it has no price
  static void Purchase(const std::string& id, int64_t quantity, std::string_view source, std::string_view trigger,
                       const std::function<void(PurchaseResult)>& handler);
};
}
