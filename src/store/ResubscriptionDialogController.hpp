#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no club yet.
class ResubscriptionDialogController : public InertPopup<10> {};
}
