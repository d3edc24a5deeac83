/*
 * Opens the thank-you view from the shop's assets and leaves the caller's handler on it; the
 * handler may be empty, as it is for the sample screen.
 */
#include "store/ui/StorePurchaseSuccessNotification.hpp"

#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"

namespace cribbage {
REGISTER(StorePurchaseSuccessNotification)
SCREEN(thanks, "thanks for a purchase") { StorePurchaseSuccessNotification::Show({}); }

void StorePurchaseSuccessNotification::Show(std::function<void()> handler) {
  auto* thanks = LoadView<StorePurchaseSuccessNotification>(AssetTypeConfig::ShopItems,
                                                            ShopItemAssetIdConfig::StorePurchaseSuccess);
  thanks->completionHandler = std::move(handler);
}
}
