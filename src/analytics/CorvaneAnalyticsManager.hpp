#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: waits for the cloud login and reports sessions when analytics are built.
class CorvaneAnalyticsManager : public ReadyService {};
}
