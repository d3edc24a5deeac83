/*
 * Opens the unlock dialog for a game mode once UnlockGameModeManager reports one as due.
 */
#include "progression/GameModeUnlockPopupController.hpp"

#include "progression/UnlockGameModeManager.hpp"
#include "progression/ui/UnlockDialog.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
bool GameModeUnlockPopupController::IsDue() { return UnlockGameModeManager::CheckForUnlockGameMode(); }
PresentableCanvas* GameModeUnlockPopupController::Open() {
  const auto mode = UnlockGameModeManager::GetUnlocableGameMode();
  auto* card = UnlockGameModeManager::GetMainMenuCardByGameMode(mode);
  // The dialog needs the owner of the mode's card; without a card none is shown.
  if (!card) return nullptr;
  return UnlockGameModeManager::ShowUnlockDialogue(mode, card->Owner(), PurchaseManager::IsPurchased(mode));
}
}
