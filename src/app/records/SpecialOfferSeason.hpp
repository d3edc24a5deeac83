#pragma once
#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(SpecialOfferSeason, Winter, Halloween, Spring, Fall, Summer, Thanksgiving, None)
}
