#pragma once
#include "app/records/ItemInstance.hpp"

namespace cribbage {
// Days on which a game brings more: an offer that multiplies what is earned while it lasts.
struct SinglePlayerEventsManager {
  static constexpr auto LIVEOPS_OFFER_TAG_NAME = "LiveOps", SPE_OFFER_TAG_NAME = "SinglePlayerEvent";
  static int CoinMultiplier();
  static int ExpMultiplier();
  static int MedalMultiplier();
  static bool HasAvailableLiveOpsOffers();
  static bool HasLiveOpsOfferActive() { return HasAvailableLiveOpsOffers(); }
  static bool CheckForLiveOpsOfferClass(const ItemInstance& offer);
  static bool ShouldIgnoreOffer(const ItemInstance& offer);  // one of the kind that isn't used now
};
}
