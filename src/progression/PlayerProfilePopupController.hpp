#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no player profile yet.
class PlayerProfilePopupController : public InertPopup<12> {};
}
