#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no rewarded videos yet.
class ABTestReturnToLobbyOfferFrequency : public ReadyService {};
}
