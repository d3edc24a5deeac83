#pragma once
#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/CatalogItem.hpp"
#include "app/records/StorePurchase.hpp"

namespace cribbage {
// A product of the platform's store, which is also an item of the back end's catalogue.
struct StoreProduct {
  std::string storeId, productId, title, description, priceString, currencyCode;
  Money price;
  CatalogItem catalogItem;
  bool isSpecialOffer() const { return storeId.find("specialoffer") != std::string::npos; }
  std::string ToText() const;
  void Fields(Archive& a);
};

struct StorePurchaseResult {
  std::string productId;
  const StoreProduct* storeProduct = nullptr;
  std::string ErrorMessage;
  std::optional<StorePurchase> purchaseEventArgs;
  bool isAsynchronous = false, isSuccess = false, isCancelled = false;
  bool wasPaidBefore = false;  // and reported: now it brings the goods, and no money
  bool isError() const { return !ErrorMessage.empty(); }

  static StorePurchaseResult GetErrorResult(const std::string& message, const StoreProduct* product);
  static StorePurchaseResult GetUserCancelledResult(const StoreProduct* product);
  static StorePurchaseResult GetSuccessResult(const StoreProduct* product);
  static StorePurchaseResult GetAsyncSuccessResult(const StoreProduct* product);
};

// Joins the catalogue's items for money to the products of the platform's store.
class StoreManager : public IInitializableService {
 public:
  enum class State { Initialized, Loading, Ready, Purchasing };
  using Products = std::vector<StoreProduct>;
  using ProductsHandler = std::function<void(const std::string& error, const Products& products)>;
  using PurchaseHandler = std::function<void(const StorePurchaseResult&)>;
  static constexpr NotificationName StoreManagerProductsUpdatedNotification{"StoreManagerProductsUpdated"},
      ProductPurchasedNotification{"StoreManagerProductPurchased"},          // data: the StorePurchase
      ProductManualSubscribedNotification{"ProductSubscribedNotification"};  // the same

  engine::Task<> Initialize() override;
  virtual void requestProductData(const std::vector<CatalogItem>& iaps, ProductsHandler completion);
  // An offer that sells it goes when the goods come.
  virtual void purchaseConsumableProduct(const std::string& itemId, PurchaseHandler completion,
                                         const std::string& offerInstance = {});
  virtual void restoreCompletedTransactions(bool sendAnalytics, PurchaseHandler completion) = 0;
  virtual bool IsAvailable() const { return true; }
  // Hears of what nobody waits for: approved later, or paid before the last start.
  void SetPurchaseCompletionAction(PurchaseHandler action) { unasked = std::move(action); }

  static StoreManager* sharedManager() { return shared.Get(); }
  static bool IsStoreAvailable() { return shared && shared->IsAvailable(); }
  static bool IsReady() { return shared && shared->currentState == State::Ready; }
  State CurrentState() const { return currentState; }
  const Products& products() const { return storeProducts; }
  static const StoreProduct* GetStoreProduct(const std::string& itemId);  // null for none
  const StoreProduct* StoreProductWithItemId(const std::string& itemId) const;
  const CatalogItem* GetCatalogItemWithItemId(const std::string& itemId) const;
  static std::string GetCachedPrice(const std::string& itemId);  // as last seen; "?" before
  static std::string PriceText(const std::string& itemId);       // of the store, else the cached one

  static inline std::string CurrentPurchaseTransactionId, LastPurchaseTransactionId;
  bool debugMode = false;

 protected:
  void SignalProductDataUpdated(const std::string& error);
  // A caller hears only of the product that he asked for.
  void SignalPurchaseComplete(const StorePurchaseResult& result, bool isRestored = false);
  void AwaitPurchase(const std::string& itemId, PurchaseHandler completion) { callers[itemId] = std::move(completion); }
  bool IsAwaited(const std::string& itemId) const { return callers.contains(itemId); }
  Products storeProducts;
  std::vector<CatalogItem> catalogItems;
  PurchaseHandler restoring;  // whoever asked for earlier purchases

 private:
  static inline engine::Ref<StoreManager> shared;
  ProductsHandler productListReceivedAction;
  std::map<std::string, PurchaseHandler> callers;
  PurchaseHandler unasked;
  State currentState = State::Initialized;
};
}
