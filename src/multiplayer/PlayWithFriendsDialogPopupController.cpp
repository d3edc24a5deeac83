#include "multiplayer/PlayWithFriendsDialogPopupController.hpp"

#include "multiplayer/PlayWithFriendsDialog.hpp"

namespace cribbage {
bool PlayWithFriendsDialogPopupController::IsDue() { return PlayWithFriendsDialog::RoomIdFromDeepLink().has_value(); }
PresentableCanvas* PlayWithFriendsDialogPopupController::Open() { return PlayWithFriendsDialog::Show({}); }
}
