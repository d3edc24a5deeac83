#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no special offers yet.
class TimedSpecialOfferDialog : public InertPopup<10> {};
}
