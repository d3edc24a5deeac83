#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no piggy bank yet.
class PiggybankPopper : public InertPopup<3> {};
}
