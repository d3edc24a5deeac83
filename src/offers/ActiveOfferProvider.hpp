#pragma once
#include "app/records/ItemInstance.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Which special offers the player has, for everybody who asks; and which of them he has seen full screen.
class ActiveOfferProvider : public engine::Living {
 public:
  ActiveOfferProvider();  // from now on new offers count as not seen yet
  using Offers = std::vector<ItemInstance>;
  static Offers GetAvailableOffers();
  static bool HasAvailableOffers() { return !GetAvailableOffers().empty(); }
  static Offers GetActiveOffers();
  static Offers ActiveOffers();               // of the inventory: with data of their own, and not ended
  static Offers GetTimeSortedTimedOffers();   // the newest first
  static Offers allAvailablePreviewOffers();  // not seen yet

  static bool CheckForRevampedSaleOfferClass(const ItemInstance& offer);
  static bool CheckForLegacySaleOfferClass(const ItemInstance& offer);
  static bool HasAvailableSaleOffers();
  static bool HasSaleOfferActive() { return HasAvailableSaleOffers(); }

  static bool CheckLocalOfferInstanceID(const std::string& instanceId);  // known, and not seen yet
  static bool HasOffersForFullScreenPreviewShow();
  static void SetLocalOfferShownStateList(const std::string& instanceId, bool state);
  static void RemoveLocalOfferShownStateList(const std::string& instanceId);
};
}
