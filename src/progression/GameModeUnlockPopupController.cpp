#include "progression/GameModeUnlockPopupController.hpp"

#include "progression/UnlockGameModeManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
void GameModeUnlockPopupController::Initialize(IUIPopupManager& manager) {
  if (UnlockGameModeManager::CheckForUnlockGameMode()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> GameModeUnlockPopupController::ShowPopup() {
  const auto mode = UnlockGameModeManager::GetUnlocableGameMode();
  auto* card = UnlockGameModeManager::GetMainMenuCardByGameMode(mode);
  if (!card) return {};
  auto* shown = UnlockGameModeManager::ShowUnlockDialogue(mode, card->Owner(), PurchaseManager::IsPurchased(mode));
  if (!shown) return {};
  dialog = *shown;
  return WaitForDialogResult(*shown);
}
void GameModeUnlockPopupController::ClosePopup() {
  if (dialog) dialog->Dismiss();
}
}
