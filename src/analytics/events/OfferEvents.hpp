/*
 * Declares static reporters without state, so callers need no object and each call stands alone.
 * Offers come in as ItemInstance, which is only declared ahead because references need no more,
 * and the sending itself is inherited from EventPipeline.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
struct ItemInstance;

// Offers, the piggy bank, the other game, and the club.
struct OfferEvents : EventPipeline {
  // Sends nothing when the offer has no Expiration; LogOfferPurchased keeps the same rule.
  static void LogSpecialOfferPurchased(const ItemInstance& offer);
  static void LogOfferPurchased(std::string_view location, const ItemInstance& offer);
  // Needs PurchaseDate instead, and sends nothing without it.
  static void LogTournamentOfferPurchased(const ItemInstance& offer);
  static void LogRevampedOfferPurchased(std::string_view itemId, EnumMember offerType);
  static void Log_Offer_TimedXPBoostResult(bool accepted);
  static void Log_Notification_Offer(bool accepted);

  static void PB_Purchased(int64_t coins);
  static void PB_Expired(int64_t coins);
  static void PB_MinBalanceReached(int games);
  static void PB_MaxBalanceReached(int games);
  static void PB_Unlocked(std::string_view userType);

  static void LogXpromo_impression(std::string_view result, std::string_view placement);
  static void LogEngCrossPromoClick();

  // The last two may be left empty by a caller that doesn't know them.
  static void Subscription_Monetize_Club_Offer_Consumed(EnumMember offerType, EnumMember result,
                                                        std::string_view location,
                                                        std::optional<double> minutesSinceGranted,
                                                        std::optional<int> promotionShowCount);
  static void Subscription_Purchased(std::string_view productId);
  static void Subscription_TrialStarted(std::string_view productId);
  static void Subscription_TrialCancelled();
  static void Subscription_Cancelled();
};
}
