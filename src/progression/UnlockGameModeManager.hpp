#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: game modes unlock when progression is built.
class UnlockGameModeManager : public ReadyService {};
}
