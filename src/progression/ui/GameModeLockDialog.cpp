#include "progression/ui/GameModeLockDialog.hpp"

#include "app/assets/AssetIds.hpp"
#include "app/utils/TextFormat.hpp"
#include "progression/LevelManager.hpp"
#include "progression/UnlockGameModeManager.hpp"

namespace cribbage {
REGISTER(GameModeLockDialog)

void GameModeLockDialog::Show(GameMode gameMode) {
  auto& dialog = *LoadView<GameModeLockDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::GameModeLockDialog);
  dialog.gameMode = gameMode;
  dialog.level = UnlockGameModeManager::GetUnlockModeLevel(gameMode);
}

void GameModeLockDialog::FirstFrame() {
  MomentDialog::FirstFrame();
  const bool isMuggins = gameMode == GameMode::Muggins, isShotgun = gameMode == GameMode::Shotgun;
  if (isMuggins || isShotgun)
    engine::Make(isMuggins ? mugginsPrefab.name : shotgunPrefab.name, *iconPlaceholder->Parent());
  iconPlaceholder->Destroy();
  gameModeLevelLabel->text = isMuggins ? "MUGGINS MODE!" : isShotgun ? "SHOTGUN MODE!" : "";
  unlockLevelLabel->text = FormatText(REACH_TEXT, {level});
  const int own = int(LevelManager::level());
  ownLevel->text = std::to_string(own), goalLevel->text = std::to_string(level);
  way->Set(float(own) / float(std::max(level, 1)));
}
}
