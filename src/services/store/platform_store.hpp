#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/date.hpp"
#include "base/enums.hpp"
#include "base/money.hpp"

// The phone's store, which sells for money.
namespace services {
struct ProductDefinition {
  std::string id;
  bool isConsumable = true;  // else it is bought once, lasts, and can be restored
};
struct ProductOnSale {
  std::string id, title, description, priceText, currencyCode;
  Money price;
};
// For whom something is bought. The store signs both with the receipt.
struct Buyer {
  std::string account{};
  std::string offer{};  // the instance that sold it, if one did; it goes when the goods come
};
struct PaidTransaction {
  std::string product, id;
  std::string receipt, signature;  // for the back end, which lets the store check them
  Buyer buyer{};
  bool isRestored = false;  // paid earlier, and asked for again
};
// Paid again and again until somebody ends it; how it stands for one account.
struct RenewingProduct {
  Utc paidUntil{};
  bool isActive = false, isTrial = false, isCancelled = false;
  bool operator==(const RenewingProduct&) const = default;
};
ENUMERATION(StoreFailure, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid,
            UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

class StoreListener {
 public:
  virtual ~StoreListener() = default;
  virtual void OnInitialized(const std::vector<ProductOnSale>& products) = 0;
  virtual void OnInitializeFailed(const std::string& reason, const std::string& message) = 0;
  // Reported again at each start until it is confirmed.
  virtual void ProcessPurchase(const PaidTransaction& transaction) = 0;
  // The message is a sentence for the player.
  virtual void OnPurchaseFailed(const std::string& product, StoreFailure reason, const std::string& message) = 0;
  virtual void OnDeferredPurchase(const std::string& product) = 0;  // somebody has yet to approve it
};

class PlatformStore {
 public:
  virtual ~PlatformStore() = default;
  virtual void Start(const std::vector<ProductDefinition>& products, StoreListener& listener) = 0;
  virtual void Buy(const std::string& product, const Buyer& buyer) = 0;
  virtual void Confirm(const std::string& transaction) = 0;
  // What lasts is reported again, then the handler told whether it went well.
  virtual void Restore(std::function<void(bool success)> finished) = 0;
  // For testers: a product that lasts can be bought again.
  virtual void TakeBack(const std::string& product) = 0;
  // Nothing for an account that never bought it. Which products renew is known to the store alone.
  virtual std::optional<RenewingProduct> Renewing(const std::string& product, const std::string& account) = 0;
};
PlatformStore& ThePlatformStore();
}
