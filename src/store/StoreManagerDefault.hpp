#pragma once
#include "services/store/platform_store.hpp"
#include "store/StoreManager.hpp"

namespace cribbage {
// Over the platform's store. What was paid there is granted by the back end, once, and only then confirmed.
class StoreManagerDefault : public StoreManager, public services::StoreListener {
 public:
  engine::Task<> Initialize() override;
  void requestProductData(const std::vector<CatalogItem>& iaps, ProductsHandler completion) override;
  void purchaseConsumableProduct(const std::string& itemId, PurchaseHandler completion,
                                 const std::string& offerInstance) override;
  void restoreCompletedTransactions(bool sendAnalytics, PurchaseHandler completion) override;
  bool IsAvailable() const override { return isInitialized; }

  void OnInitialized(const std::vector<services::ProductOnSale>& products) override;
  void OnInitializeFailed(const std::string& reason, const std::string& message) override;
  void ProcessPurchase(const services::PaidTransaction& transaction) override;
  void OnPurchaseFailed(const std::string& product, services::StoreFailure reason, const std::string& message) override;
  void OnDeferredPurchase(const std::string& product) override;

 private:
  struct Receipt {
    services::PaidTransaction paid;
    bool isSending = false, isRefused = false;  // a refused one waits for the next start
    bool isRestored = false;
    bool isNew = false;  // else it was paid and reported long ago
  };
  void SendReceipts();
  void SendReceipt(const std::string& transaction);
  void Granted(const Receipt& receipt);
  engine::Routine SendAgainAndAgain();
  std::map<std::string, Receipt> receipts;  // by transaction, until they are confirmed
  bool isInitialized = false, isRestoring = false;
};
}
