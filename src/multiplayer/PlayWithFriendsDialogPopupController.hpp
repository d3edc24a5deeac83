#pragma once
#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: invitations open nothing until the online game is built.
class PlayWithFriendsDialogPopupController : public InertPopup<100, true> {};
}
