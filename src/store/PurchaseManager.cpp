#include "store/PurchaseManager.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "store/CurrencyManager.hpp"

namespace cribbage {
void PurchaseManager::GetCatalogItem(const std::string& id, const ItemHandler& handler) {
  const auto item = std::find_if(catalog.begin(), catalog.end(), [&](auto& known) { return known.ItemId == id; });
  handler(item == catalog.end() ? nullptr : &*item);
}
bool PurchaseManager::IsDiscountedItem(const CatalogItem* item) {
  return item && std::find(item->Tags.begin(), item->Tags.end(), "Discounted") != item->Tags.end();
}
int64_t PurchaseManager::CostForQuantity(const CatalogItem* item, int64_t quantity) {
  if (!item) return -1;
  const auto price = item->VirtualCurrencyPrices.find("CN");
  return price == item->VirtualCurrencyPrices.end() ? -1 : price->second * quantity;
}

void PurchaseManager::Purchase(const std::string& id, int64_t quantity, std::string_view, std::string_view,
                               const std::function<void(PurchaseResult)>& handler) {
  GetCatalogItem(id, [&](const CatalogItem* item) {
    const int64_t cost = CostForQuantity(item, quantity);
    if (cost < 0) return handler({false, "The internet connection appears to be offline. Try again later."});
    if (CurrencyManager::CurrentBalance() < cost) return handler({false, "You have insufficient funds"});
    purchased.insert(id);
    CurrencyManager::Spend(cost);
    handler({true, {}});
    NotificationManager::PostNotification(Notifications::PurchaseCompleted);
  });
}
}
