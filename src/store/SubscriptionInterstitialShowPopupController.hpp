#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no club yet.
class SubscriptionInterstitialShowPopupController : public InertPopup<0, true> {};
}
