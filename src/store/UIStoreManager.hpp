#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no store screens yet.
class UIStoreManager : public InertPopup<0> {};
}
