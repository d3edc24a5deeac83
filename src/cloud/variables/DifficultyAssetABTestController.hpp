#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: everybody sees the same pictures of the difficulties.
class DifficultyAssetABTestController : public ReadyService {};
}
