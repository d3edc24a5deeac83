#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no club yet.
class SubscriptionAfterStoreDialogueController : public InertPopup<13> {};
}
