#include "progression/ui/GameModeLockDialog.hpp"

#include "app/StartArguments.hpp"
#include "app/utils/TextFormat.hpp"
#include "progression/UnlockGameModeManager.hpp"

namespace cribbage {
REGISTER(GameModeLockDialog)
SCREEN(modelock, "a way to play that opens later") { GameModeLockDialog::Show(GameMode::Shotgun); }

void GameModeLockDialog::Show(GameMode gameMode) {
  LoadView<GameModeLockDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GameModeLockDialog)->gameMode =
      gameMode;
}

void GameModeLockDialog::FirstFrame() {
  MomentDialog::FirstFrame();
  const bool isMuggins = gameMode == GameMode::Muggins, isShotgun = gameMode == GameMode::Shotgun;
  if (isMuggins || isShotgun)
    engine::Make(isMuggins ? mugginsPrefab.name : shotgunPrefab.name, *iconPlaceholder->Parent());
  iconPlaceholder->Destroy();
  gameModeLevelLabel->text = isMuggins ? "MUGGINS MODE!" : isShotgun ? "SHOTGUN MODE!" : "";
  unlockLevelLabel->text = FormatText(REACH_TEXT, {UnlockGameModeManager::GetUnlockModeLevel(gameMode)});
}
}
