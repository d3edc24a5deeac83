#pragma once
#include "app/Service.hpp"

namespace cribbage {
struct StoreProduct {};

// FIXME: nothing is for sale yet.
class StoreManager : public ReadyService {};
class StoreManagerDefault : public StoreManager {};
}
