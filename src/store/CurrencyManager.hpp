#pragma once
#include <string_view>

#include "app/Service.hpp"

namespace cribbage {
// The player's coins.
// FIXME: a fixed purse until the store is built.
class CurrencyManager : public ReadyService {
 public:
  static constexpr std::string_view BalanceUpdated = "cmBalanceUpdated";
  static int64_t CurrentBalance() { return 150; }
};
}
