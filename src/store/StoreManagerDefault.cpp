#include "store/StoreManagerDefault.hpp"

#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/PurchaseNotices.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "services/backend/backend.hpp"
#include "store/NoAdsManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/ui/LateThanksPopup.hpp"

namespace cribbage {
using Store = PlayFabDataStore;
constexpr auto kDollarsSpent = "PlayerTotalDollarsSpent";

engine::Task<> StoreManagerDefault::Initialize() {
  StartRoutine(SendAgainAndAgain());
  NotificationManager::AddObserver(this, PlayFabManager::OnClientLoginNotification, [this] { SendReceipts(); });
  return StoreManager::Initialize();
}

void StoreManagerDefault::requestProductData(const std::vector<CatalogItem>& iaps, ProductsHandler completion) {
  StoreManager::requestProductData(iaps, std::move(completion));
  if (!services::HasStoresAndNetworks()) return;  // it would take the money, and nobody gives the goods
  if (SystemInfoManager::IsAmazonStore()) LogInfo("Initializing Amazon App Store");
  std::vector<services::ProductDefinition> wanted;
  for (auto& item : iaps) wanted.push_back({item.ItemId, !NoAdsManager::CheckNoAdsID(item.ItemId)});
  services::ThePlatformStore().Start(wanted, *this);
  ClubSubscriptionManager::haslistIdSubscriptions = true;
}
void StoreManagerDefault::OnInitialized(const std::vector<services::ProductOnSale>& products) {
  LogInfo("OnInitialized: PASS");
  isInitialized = true;
  storeProducts.clear();
  for (auto& product : products)
    if (const auto* item = GetCatalogItemWithItemId(product.id))
      storeProducts.push_back({.storeId = SystemInfoManager::IsGooglePlay() ? "goog" : "amzn",
                               .productId = product.id,
                               .title = product.title,
                               .description = product.description,
                               .priceString = product.priceText,
                               .currencyCode = product.currencyCode,
                               .price = product.price,
                               .catalogItem = *item});
  LogInfo("STORE PRODUCT LIST : {}", ToText(storeProducts));
  SignalProductDataUpdated({});
}
void StoreManagerDefault::OnInitializeFailed(const std::string& reason, const std::string& message) {
  LogError("OnInitializeFailed InitializationFailureReason: {}, message: {}", reason,
           message.empty() ? "NO MESSAGE" : message);
}

void StoreManagerDefault::purchaseConsumableProduct(const std::string& itemId, PurchaseHandler completion,
                                                    const std::string& offerInstance) {
  if (!StoreProductWithItemId(itemId))
    return completion(StorePurchaseResult::GetErrorResult("Missing product", nullptr));
  AwaitPurchase(itemId, std::move(completion));
  services::ThePlatformStore().Buy(itemId, {.account = Store::Owner(), .offer = offerInstance});
}
void StoreManagerDefault::restoreCompletedTransactions(bool, PurchaseHandler completion) {
  if (!isInitialized) {
    constexpr auto kNotInitialized = "RestorePurchases FAIL. Not initialized.";
    LogInfo("{}", kNotInitialized);
    return completion(StorePurchaseResult::GetErrorResult(kNotInitialized, nullptr));
  }
  if (!SystemInfoManager::IsBuildIOS())
    return LogInfo("RestorePurchases FAIL. Not supported on this platform. Current = {}",
                   SystemInfoManager::Platform());
  restoring = std::move(completion);
  LogInfo("RestorePurchases started ...");
  isRestoring = true;
  services::ThePlatformStore().Restore([this](bool success) {
    isRestoring = false;
    LogInfo("RestorePurchases continuing: {}. If no further messages, no purchases available to restore.",
            success ? "True" : "False");
    LocalUserSettings::SetIsPurchaseRestored(true);
  });
}

void StoreManagerDefault::OnPurchaseFailed(const std::string& id, services::StoreFailure reason,
                                           const std::string& message) {
  using services::StoreFailure;
  const auto text = fmt::format("OnPurchaseFailed: FAIL. Product: '{}', PurchaseFailureReason: {}", id, Name(reason));
  SubscriptionLogicCommand::Instance().AddLog(text);
  if (reason != StoreFailure::UserCancelled) LogError("{}", text);
  const auto* product = StoreProductWithItemId(id);
  if (!product) return;
  const bool isCancelled = reason == StoreFailure::UserCancelled || reason == StoreFailure::Unknown;
  SignalPurchaseComplete(isCancelled ? StorePurchaseResult::GetUserCancelledResult(product)
                                     : StorePurchaseResult::GetErrorResult(message, product));
}
void StoreManagerDefault::OnDeferredPurchase(const std::string& id) {
  auto result = StorePurchaseResult::GetAsyncSuccessResult(StoreProductWithItemId(id));
  result.productId = id;
  result.isSuccess = false;
  SignalPurchaseComplete(result);
}

void StoreManagerDefault::ProcessPurchase(const services::PaidTransaction& transaction) {
  auto& receipt = receipts[transaction.id];
  receipt = {.paid = transaction, .isRestored = isRestoring, .isNew = receipt.isNew || !transaction.isRestored};
  SendReceipt(transaction.id);
}
void StoreManagerDefault::SendReceipts() {
  std::vector<std::string> open;
  for (auto& [id, receipt] : receipts) open.push_back(id);
  for (auto& id : open) SendReceipt(id);
}
engine::Routine StoreManagerDefault::SendAgainAndAgain() {
  constexpr double kPause = 30;
  for (;;) {
    co_await engine::Until([this] { return !receipts.empty(); });
    co_await engine::RealSeconds(kPause);
    SendReceipts();
  }
}

static bool IsUnanswered(const ExecuteCloudScriptResult& result) {
  if (!result.Error) return !result.FunctionResult.is_object();
  return result.Error->Error == "CloudScriptHTTPRequestError" || result.Error->Error == "NotLoggedInError";
}
static void TakeOver(const Json& reply) {
  std::vector<ItemInstance> inventory;
  Currencies balances;
  FromJson(reply.value("Inventory", Json::array()), inventory);
  FromJson(reply.value("VirtualCurrency", Json::object()), balances);
  PlayFabManager::UpdateInventory(&inventory);
  PlayFabManager::UpdateCurrencies(balances);
}
void StoreManagerDefault::SendReceipt(const std::string& transaction) {
  auto& receipt = receipts.at(transaction);
  if (receipt.isRefused || std::exchange(receipt.isSending, true)) return;
  const auto answered = [this, transaction, owner = Store::Owner()](const ExecuteCloudScriptResult& result) {
    const auto found = receipts.find(transaction);
    if (found == receipts.end()) return;
    found->second.isSending = false;
    const auto known = found->second;
    const auto& paid = known.paid;
    if (IsUnanswered(result)) {
      if (IsAwaited(paid.product)) OnDeferredPurchase(paid.product);
      return;
    }
    if (result.Error) {
      found->second.isRefused = true;
      LogError("The receipt of {} was refused: {}", transaction, result.Error->Message);
      constexpr auto kSorry = "The purchase could not be verified. It is tried again at the next start.";
      return SignalPurchaseComplete(StorePurchaseResult::GetErrorResult(kSorry, StoreProductWithItemId(paid.product)));
    }
    receipts.erase(found);
    const bool isOwner = Store::Owner() == owner;  // else its new goods are another player's
    const auto offers = Store::offers();
    if (isOwner) Guarded("bought goods", [&] { TakeOver(result.FunctionResult); });
    const auto buyer = result.FunctionResult.value("Buyer", owner);
    if (!known.isRestored && (buyer != owner || !IsAwaited(paid.product)))
      LateThanksPopup::Owe(buyer, transaction, paid.product);
    services::ThePlatformStore().Confirm(transaction);
    if (buyer != owner) return;  // somebody else on this phone, who finds it in his account
    for (auto& offer : offers)
      if (offer.ItemInstanceId == paid.buyer.offer)
        NotificationManager::PostNotification({}, PlayFabManager::OfferConsumedNotification, offer);
    Granted(known);
    // Last: some ask whether this is the first purchase.
    if (isOwner) {
      Store::statistics()[kDollarsSpent] = result.FunctionResult.value(kDollarsSpent, 0);
      Store::MarkDirty(Store::statistics());
    }
  };
  PlayFabManager::ExecuteCloudScript("onStorePurchase",
                                     {{"receipt", receipt.paid.receipt},
                                      {"signature", receipt.paid.signature},
                                      {"isRestored", receipt.isRestored || receipt.paid.isRestored}},
                                     answered);
}

// The goods are there; now everybody may know.
void StoreManagerDefault::Granted(const Receipt& receipt) {
  const auto& paid = receipt.paid;
  const auto* product = StoreProductWithItemId(paid.product);
  StorePurchase purchase{.storeId = paid.product, .storeSpecificId = paid.product, .transactionId = paid.id};
  if (product) {
    purchase.localizedTitle = product->title;
    purchase.isoCurrencyCode = product->currencyCode;
    purchase.localizedPrice = product->price;
  }
  ServiceLogCommand::Instance().AddLog("Purchase Event Product", purchase);  // without its receipt
  CurrentPurchaseTransactionId = paid.id;
  SubscriptionLogicCommand::Instance().AddLog("Purchased item  " + paid.id);
  purchase.receipt = paid.receipt;
  purchase.signature = paid.signature;

  auto result = StorePurchaseResult::GetSuccessResult(product);
  result.productId = paid.product;
  result.purchaseEventArgs = purchase;
  result.wasPaidBefore = !receipt.isNew;
  SignalPurchaseComplete(result, receipt.isRestored);
  if (receipt.isNew) DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::IAP);
  NoAdsManager::CheckNoadsPurchase(paid.product);
  if (paid.product.find("kv.lumora.consume") != std::string::npos)
    NotificationManager::PostNotification(this, ProductManualSubscribedNotification, purchase);
  if (receipt.isNew) Post(ProductPurchased, purchase);
}
}
