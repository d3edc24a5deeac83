#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no special offers yet.
class SpecialOfferManagerV2 : public ReadyService {};
}
