#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no free store yet.
class FreeStoreManager : public InertPopup<10> {};
}
