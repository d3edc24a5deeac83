#include "store/club/SubscriptionAnalyticsController.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerRecord.hpp"
#include "backend/PlayFabManager.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"
#include "offers/SpecialOfferManagerV2.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "store/club/SubscriptionInterstitialShowManager.hpp"
#include "store/club/TrueSubscription.hpp"

namespace cribbage {
using Club = ClubSubscriptionManager;
using ClubReports = SubscriptionAnalyticsController;
using SaleType = SubscriptionOfferType;
using SaleResult = SubscriptionOfferConsumedResult;
constexpr auto kAfterAd = SubscriptionInterstitialShowManager::SUB_PROMO_AFTERAD_LOCATION_NAME;
constexpr auto key_trialCancelled = "key_trueSubTrialCancelled";  // a flag of the account
// What was reported last; whether a sale was seen before.
static PlayerRecord<bool> lastStateManual{"key_lastStateManualSub"}, lastStateTrue{"key_lastStateTrueSub"};
static PlayerRecord<bool> newPlayerSaleSeen{"NewPlayOffer_Consumed_First_Time"},
    resubscriptionSaleSeen{"NewPlayOffer_ResubPlayerOffer_Consumed"};

static bool Contains(const std::string& id, const char* part) { return id.find(part) != std::string::npos; }
static SaleType TypeOf(const std::string& offerId) {
  return Contains(offerId, "new") ? SaleType::NewPlayer : SaleType::Resubscribe;
}

static void OnOfferConsumed(SaleType type, SaleResult result, std::string location,
                            std::optional<double> minutesFromGrant) {
  if (location == "MainMenu" && !*newPlayerSaleSeen) location = "first time";
  const auto count = location == kAfterAd
                         ? std::optional(SubscriptionInterstitialShowManager::SubscriptionAfterAdTotalShowedCount())
                         : std::nullopt;
  AnalyticsManager::Subscription_Monetize_Club_Offer_Consumed(type, result, location, minutesFromGrant, count);
}
static void SubscriptionSaleConsumedOffer(const SubSaleOfferAnalytics& sale) {
  if (!Contains(sale.offer.ItemId, "lumora")) return;
  using Minutes = std::chrono::duration<double, std::ratio<60>>;
  const auto* item = PlayFabManager::CatalogItemForOffer(sale.offer);
  const auto lifetime =
      std::chrono::floor<std::chrono::minutes>(item ? SubscriptionUtils::UsagePeriod(*item) : std::chrono::seconds());
  const Minutes left = sale.offer.Expiration ? *sale.offer.Expiration - engine::TheClock().UtcNow() : Minutes(lifetime);
  OnOfferConsumed(TypeOf(sale.offer.ItemId), SaleResult::Purchased, sale.location, (Minutes(lifetime) - left).count());
}

ClubReports::SubscriptionAnalyticsController() {
  if (ABTestSubscriptions::IsTrueSubscriptions()) return;  // that form reports by itself, and has no sales
  NotificationManager::AddObserver(this, Notifications::SubscriptionUpdated, [] {
    const auto info = Club::Info();
    if (!info || !info->IsExpired || !*lastStateManual) return;
    lastStateManual.Set(false);
    AnalyticsManager::Subscription_Cancelled();
  });
  NotificationManager::AddObserver(this, TimedSpecialOfferDialog::FirstTimeShown, [](const Notification& shown) {
    const auto* id = shown.Data<std::string>();
    if (id && Contains(*id, "lumora")) (Contains(*id, "new") ? newPlayerSaleSeen : resubscriptionSaleSeen).Set(true);
  });
  NotificationManager::AddObserver(this, OfferNotifications::OfferTimeExpiredNotificationByID,
                                   [](const Notification& n) {
                                     const auto* id = n.Data<std::string>();
                                     if (id && Contains(*id, "lumora"))
                                       OnOfferConsumed(TypeOf(*id), SaleResult::Expired, {}, {});
                                   });
  On(this, SubSaleOfferConsumedNotification, SubscriptionSaleConsumedOffer);
}
void ClubReports::TrySendSubscriptionAnalyticEvent() {
  if (*lastStateManual) return;
  lastStateManual.Set(true);
  AnalyticsManager::Subscription_Purchased(Club::CatalogItemId());
}

void ClubReports::SendPurchasedEventsForTrueSubscriptions(const std::string& productID) {
  lastStateTrue.Set(true);
  AnalyticsManager::Subscription_Purchased(productID);
  if (!PlayFabManager::GetFlag(TrueSubscription::keyIsFirstSub)) AnalyticsManager::Subscription_TrialStarted(productID);
}
void ClubReports::UpdateTrueSubscriptionsAnalytics() {
  const auto info = Club::Info();
  if (!info || !*lastStateTrue) return;
  if (!info->IsTrial && !PlayFabManager::GetFlag(key_trialCancelled)) {
    AnalyticsManager::Subscription_TrialCancelled();
    PlayFabManager::SetFlag(key_trialCancelled, true);
  }
  if (info->IsSubscribed) return;
  lastStateTrue.Set(false);
  AnalyticsManager::Subscription_Cancelled();
}
void ClubReports::SubscriptionAfterADPurchase(const std::string& location) {
  if (location == kAfterAd) OnOfferConsumed(SaleType::NewPlayer, SaleResult::Purchased, location, {});
}
}
