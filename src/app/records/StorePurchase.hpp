#pragma once
#include "base/money.hpp"

namespace cribbage {
// What the platform's store tells of a purchase with real money.
struct StorePurchase {
  std::string storeId, storeSpecificId, localizedTitle, isoCurrencyCode;
  Money localizedPrice;
  std::string transactionId, receipt, signature;
  void Fields(Archive& a) {
    a("storeId", storeId), a("storeSpecificId", storeSpecificId), a("localizedTitle", localizedTitle);
    a("isoCurrencyCode", isoCurrencyCode), a("localizedPrice", localizedPrice), a("transactionId", transactionId);
    a("receipt", receipt), a("signature", signature);
  }
};
}
