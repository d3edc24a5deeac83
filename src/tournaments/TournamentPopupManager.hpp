#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no tournaments yet.
class TournamentPopupManager : public InertPopup<2> {};
}
