#pragma once
#include "app/Service.hpp"
#include "base/money.hpp"

namespace cribbage {
struct StoreProduct {
  std::string storeId, currencyCode;
  Money price;
};

// FIXME: nothing is for sale yet.
class StoreManager : public ReadyService {};
class StoreManagerDefault : public StoreManager {};
}
