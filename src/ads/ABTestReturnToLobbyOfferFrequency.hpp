#pragma once
#include <string_view>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no rewarded videos yet.
class ABTestReturnToLobbyOfferFrequency : public ReadyService {
 public:
  static constexpr NotificationName GameFinishEvent{"GameFinishEvent"};
};
}
