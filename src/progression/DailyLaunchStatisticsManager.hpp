#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: launches are counted by day when statistics are built.
class DailyLaunchStatisticsManager : public ReadyService {};
}
