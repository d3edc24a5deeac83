/*
 * Reports offers, the piggy bank, the cross promotion and the club as named events with key and
 * value pairs. The methods keep no state: each turns its arguments into calls of Send or
 * SendAndShow, and the ones for bought offers add the player's progress or the minutes worked out
 * by MinutesUntil. Some of the names and keys are looked up again in DeltaDNAEventFactory, so both
 * sides must change together.
 */
#include "analytics/events/OfferEvents.hpp"

#include "backend/PlayFabManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
using enum EnumAnalyticType;

// Counts in fractions of a minute and keeps the sign: 90 seconds ahead gives 1.5, 90 seconds past
// gives -1.5.
static double MinutesUntil(engine::Utc time) {
  return std::chrono::duration<double, std::ratio<60>>(time - engine::TheClock().UtcNow()).count();
}
void OfferEvents::LogSpecialOfferPurchased(const ItemInstance& offer) {
  // An offer without an expiration has no timer to report, so no event is sent at all.
  if (!offer.Expiration) return;
  Send("SpecialOfferPurchased", {}, "Player Level", LevelManager::level(), "Player Challenges Completed",
       StatisticsManager::ChallengesCompleted(), "Timer", MinutesUntil(*offer.Expiration));
}
void OfferEvents::LogOfferPurchased(std::string_view location, const ItemInstance& offer) {
  if (!offer.Expiration) return;
  const auto minutes = float(MinutesUntil(*offer.Expiration));
  Send("OfferPurchased", {}, "Result", offer.ItemId, "Location", location);
  Send("OfferPurchased_PurchaseLocation", {}, "Location", location);
  Send("OfferPurchased_TimeLeft", {}, "Timer", int(std::nearbyint(minutes)));  // halves go to the even number
  // The view count is asked for by catalog item, and only ItemId is filled in here.
  CatalogItem item;
  item.ItemId = offer.ItemId;
  Send("OfferPurchased_TimesSeen", {}, "Times_Seen", PlayFabUserSettings::GetSpecialOfferViews(item));
}
void OfferEvents::LogTournamentOfferPurchased(const ItemInstance& offer) {
  // A purchase lies in the past, so MinutesUntil is negative and the minus turns it into elapsed
  // time: bought 3 minutes ago gives -3, sent as 3.
  if (offer.PurchaseDate)
    Send("tournamentOfferPurchased", {}, "purchaseTimeMinutes", -MinutesUntil(*offer.PurchaseDate));
}
// DeltaDNAEventFactory cuts the kind of event out of this name and reads Type and Product, so
// neither name nor keys can change here alone.
void OfferEvents::LogRevampedOfferPurchased(std::string_view itemId, EnumMember offerType) {
  Send("OfferV2Purchased", {}, "Type", offerType, "Product", itemId);
}
void OfferEvents::Log_Offer_TimedXPBoostResult(bool accepted) {
  Send("Offer_TimedXPBoost", 1, "Action", accepted ? "Accepted" : "Declined");
}
void OfferEvents::Log_Notification_Offer(bool accepted) {
  Send("NotificationOffer", 1, "Result", accepted ? "Notify_Me" : "Not_Now");
}

void OfferEvents::PB_Purchased(int64_t coins) {
  SendAndShow(piggyBank, "PiggyBank_Purchased", {}, "CoinsPurchased", std::to_string(coins));
}
void OfferEvents::PB_Expired(int64_t coins) {
  SendAndShow(piggyBank, "PiggyBank_Expired", {}, "CoinsEarned", std::to_string(coins));
}
void OfferEvents::PB_MinBalanceReached(int games) {
  SendAndShow(piggyBank, "PiggyBank_MinBalanceReached", {}, "GamesCompleted", std::to_string(games));
}
void OfferEvents::PB_MaxBalanceReached(int games) {
  SendAndShow(piggyBank, "PiggyBank_MaxBalanceReached", {}, "GamesCompleted", std::to_string(games));
}
void OfferEvents::PB_Unlocked(std::string_view userType) {
  SendAndShow(piggyBank, "PiggyBank_Unlocked", {}, "UserType", userType);
}

void OfferEvents::LogXpromo_impression(std::string_view result, std::string_view placement) {
  Send("xpromo_impression", {}, "Result", result, "Creative", "QRD_001", "Placement", placement);
}
void OfferEvents::LogEngCrossPromoClick() { Send("eng_CrossPromo_Click", {}); }

void OfferEvents::Subscription_Monetize_Club_Offer_Consumed(EnumMember offerType, EnumMember result,
                                                            std::string_view location,
                                                            std::optional<double> minutesSinceGranted,
                                                            std::optional<int> promotionShowCount) {
  // Type must be NewPlayer or Resubscribe and Result Expired or Purchased, since
  // MonetizeClubOfferConsumed throws on other names.
  Send("Monetize_Club_Offer_Consumed", {}, "Type", offerType, "Result", result, "Location", location, "PurchaseTime",
       minutesSinceGranted, "AdPromoShowCount", promotionShowCount);
}
void OfferEvents::Subscription_Purchased(std::string_view productId) {
  Send("subscription_Purchased", {}, "productId", productId);
}
void OfferEvents::Subscription_TrialStarted(std::string_view productId) {
  Send("subscription_TrialStarted", {}, "productId", productId);
}
void OfferEvents::Subscription_TrialCancelled() { Send("subscription_TrialCancelled", {}); }
void OfferEvents::Subscription_Cancelled() { Send("subscription_Cancelled", {}); }
}
