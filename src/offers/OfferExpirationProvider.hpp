#pragma once
#include "app/records/ItemInstance.hpp"
#include "engine/living.hpp"

namespace cribbage {
// Reminds the player before an offer ends, if the cloud wants that.
class OfferExpirationProvider : public engine::Living {
 public:
  OfferExpirationProvider();

 private:
  static void ScheduleNotificationForOffer(const ItemInstance& offer);
};
}
