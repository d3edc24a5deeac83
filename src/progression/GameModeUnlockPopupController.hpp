#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no unlock dialog yet.
class GameModeUnlockPopupController : public InertPopup<1> {};
}
