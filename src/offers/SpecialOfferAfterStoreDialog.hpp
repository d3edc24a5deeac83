#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no special offers yet.
class SpecialOfferAfterStoreDialog : public InertPopup<11> {};
}
