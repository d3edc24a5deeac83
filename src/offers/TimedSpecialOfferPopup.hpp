#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: the lobby shows no special offers yet.
class TimedSpecialOfferPopup : public InertPopup<10> {};
// FIXME: nor do they follow the store.
class SpecialOfferAfterStoreDialog : public InertPopup<11> {};
}
