#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no free store yet.
class FreeStoreAfterStoreCloseManager : public InertPopup<12> {};
}
