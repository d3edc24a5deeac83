#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: no wheel to spin yet.
class DailyWheelController : public ReadyService {};
}
