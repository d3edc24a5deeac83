#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no achievements yet.
class AchievementManager : public ReadyService {};
}
