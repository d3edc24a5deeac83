#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no level-up dialog yet.
class LevelUpDialog : public InertPopup<5> {};
}
