#pragma once
#include "app/Notice.hpp"
#include "app/records/ItemInstance.hpp"

namespace cribbage {
// A sale of the club that was bought, and where.
struct SubSaleOfferAnalytics {
  ItemInstance offer;
  std::string location;
};

ENUMERATION(SubscriptionOfferType, NewPlayer, Resubscribe)
ENUMERATION(SubscriptionOfferConsumedResult, Expired, Purchased)

// Reports the life of a membership, each turn of it once.
class SubscriptionAnalyticsController : public engine::Living {
 public:
  static constexpr Notice<SubSaleOfferAnalytics> SubSaleOfferConsumedNotification{"itemdInstanceConsumed"};
  SubscriptionAnalyticsController();

  static void TrySendSubscriptionAnalyticEvent();  // a membership for a while was bought
  static void SendPurchasedEventsForTrueSubscriptions(const std::string& productID);
  static void UpdateTrueSubscriptionsAnalytics();
  static void SubscriptionAfterADPurchase(const std::string& location);
};
}
