#pragma once
#include "app/Service.hpp"

namespace cribbage {
// FIXME: nothing can be bought yet.
class PurchaseManager : public ReadyService {};
}
