#pragma once
#include "app/Notice.hpp"
#include "app/records/CatalogItem.hpp"
#include "app/records/StorePurchase.hpp"

namespace cribbage {
inline constexpr Notice<CatalogItem> PurchaseCompleted{"purchaseCompleted"};              // the goods are there
inline constexpr Notice<StorePurchase> ProductPurchased{"StoreManagerProductPurchased"};  // it was paid with money
}
