#include "multiplayer/PlayWithFriendsDialogPopupController.hpp"

#include "engine/world.hpp"
#include "multiplayer/PlayWithFriendsDialog.hpp"

namespace cribbage {
void PlayWithFriendsDialogPopupController::Initialize(IUIPopupManager& manager) {
  if (PlayWithFriendsDialog::RoomIdFromDeepLink()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> PlayWithFriendsDialogPopupController::ShowPopup() {
  auto* dialog = PlayWithFriendsDialog::Show({});
  if (!dialog) return {};
  const WaitForDialogResult result(*dialog);
  dialog->completionHandler = [result] { result.Complete(); };
  return result;
}
void PlayWithFriendsDialogPopupController::ClosePopup() {
  if (auto* dialog = engine::TheWorld().FindFirst<PlayWithFriendsDialog>()) dialog->Dismiss();
}
}
