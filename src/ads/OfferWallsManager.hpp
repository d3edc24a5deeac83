#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no offer walls yet.
class OfferWallsManager : public ReadyService {};
}
