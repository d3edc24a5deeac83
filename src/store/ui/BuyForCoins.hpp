#pragma once
#include <functional>

#include "app/records/PlayfabStore.hpp"

namespace cribbage {
// How quick stores sell: when coins are missing the store with coins opens, else the item is bought. `allow` lets
// their dialog answer taps again. The handler hears of each attempt, with an error or none.
void BuyForCoins(const std::string& storeId, const StoreItem& item, std::string_view trigger,
                 std::function<void(bool on)> allow, std::function<void(const std::string& error)> handler);
}
