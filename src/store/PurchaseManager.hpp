#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "app/records/PlayfabStore.hpp"
#include "base/event.hpp"
#include "core/rules/Enums.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
struct PurchaseResult {
  enum class Error { None, InvalidIdentifier, NotSupported, InsuffientFunds, Unavailable, NotConnected };
  Error ErrorType = Error::None;
  std::string ErrorMessage;  // for the player
  bool isCancelled = false, inProgress = false;
  bool isError() const { return ErrorType != Error::None; }
  bool isSuccess() const { return !isError() && !isCancelled; }  // one in progress too

  static PurchaseResult Success() { return {}; }
  static PurchaseResult UserCancelled() { return {.isCancelled = true}; }
  static PurchaseResult InProgress() { return {.inProgress = true}; }
  static PurchaseResult ItemUnavailable();
  static PurchaseResult InsufficentFunds();
  static PurchaseResult NotConnected();
  static PurchaseResult InvalidIdentifier();
  static PurchaseResult NotSupported();
};

struct StoreIdentifier {
  std::string store, id;
  bool IsAmazon() const { return store == "amzn"; }
  bool IsGoogle() const { return store == "goog"; }
  bool IsIOS() const { return store == "aapl"; }
  bool IsMac() const { return store == "aapl"; }
  bool IsWindows() const { return store == "wind"; }
  bool IsFacebook() const { return store == "face"; }
};

// Whatever the game buys, it buys here: for coins from the back end, for money from the platform's store.
class PurchaseManager : public IInitializableService {
 public:
  using Handler = std::function<void(const PurchaseResult&)>;
  using ItemHandler = std::function<void(const CatalogItem*)>;                           // null for none
  static constexpr NotificationName PurchaseCompletedNotification{"purchaseCompleted"};  // data: the CatalogItem
  static inline Event<const CatalogItem*, const Json&> OnPurchaseComplete;  // for money; with what the store says
  engine::Task<> Initialize() override;

  static void MakeInAppPurchase(const std::string& purchaseId, const std::string& source, const std::string& trigger,
                                Handler handler);
  // Loads what the player has, before he pays for something that his other phone may have bought meanwhile. Another
  // player's login ends the question.
  static void LookAgain(Handler answer, std::function<void()> next);
  static void RestorePurchase();
  static void Purchase(const std::string& itemId, const std::string& source, const std::string& trigger,
                       Handler handler);
  static void Purchase(const std::string& itemId, int64_t quantity, const std::string& source,
                       const std::string& trigger, Handler handler);
  static void Purchase(const std::string& storeId, const StoreItem& storeItem, const std::string& source,
                       const std::string& trigger, Handler handler);

  static int64_t CostForQuantity(const CatalogItem* item, int64_t quantity);  // in coins; -1: it has no price
  static int64_t CostForQuantity(const StoreItem* item, int64_t quantity);
  static bool IsPurchased(const std::string& id);
  static bool IsPurchased(GameMode mode);
  static bool IsMugginsPurchased() { return IsPurchased(GameMode::Muggins); }
  static bool IsShotgunPurchased() { return IsPurchased(GameMode::Shotgun); }
  static bool IsPurchasable(GameMode mode) { return mode == GameMode::Muggins || mode == GameMode::Shotgun; }
  static std::string GetPurchaseIdentifier(GameMode mode) { return "game." + std::string(Name(mode)); }
  static void GetCatalogItem(const std::string& id, ItemHandler handler);
  static void GetCatalogItem(int difficulty, ItemHandler handler);
  static void GetPurchaseItem(GameMode mode, ItemHandler handler);

  static GameMode GetGameMode(const CatalogItem* item);
  static LeagueType GetLeagueType(const CatalogItem* item);
  static bool IsDiscountedItem(const CatalogItem* item) { return item && item->HasTag("Discounted"); }
  static int64_t GetCoinCost(const CatalogItem* item);
  static int64_t GetTicketCost(const CatalogItem* item);
  static std::string GetReadMoneyCost(const CatalogItem* item);  // as the store writes it
  static std::string GetItemPromoText(const CatalogItem* item);

  static const std::vector<std::string>& PurchasedItems();
  static std::string PreviousPurchaseId();  // empty for none
  static bool HasLoggedPreviousPurchase();
  static void SetHasLoggedPreviousPurchase(bool value);
  static void DumpProducts(const Json& products);
  bool debugMode = false;

 private:
  engine::Routine LoadProducts();
};
}
