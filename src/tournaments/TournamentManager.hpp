#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no tournaments yet.
class TournamentManager : public ReadyService {};
}
