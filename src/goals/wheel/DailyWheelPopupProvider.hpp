#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no wheel to spin yet.
class DailyWheelPopupProvider : public InertPopup<0> {};
}
