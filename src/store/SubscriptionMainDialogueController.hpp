#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no club yet.
class SubscriptionMainDialogueController : public InertPopup<10> {};
}
