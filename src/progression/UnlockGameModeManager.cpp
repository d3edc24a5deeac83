#include "progression/UnlockGameModeManager.hpp"

// FIXME: muggins waits for its table; the other modes are open. Levels come with purchases.
namespace cribbage {
void UnlockGameModeExpTable::Fields(Archive& a) {
  a("mugginsUnlockExpLevel", mugginsUnlockExpLevel), a("shotgunUnlockExpLevel", shotgunUnlockExpLevel);
}

engine::Task<> UnlockGameModeManager::Initialize() { return engine::Finished(); }
int UnlockGameModeManager::GetUnlockModeLevel(GameMode gameMode) { return gameMode == GameMode::Muggins ? 10 : 0; }
bool UnlockGameModeManager::CanUnlockGameMode(GameMode) { return false; }
bool UnlockGameModeManager::CanShowTutorialArrow(GameMode) { return false; }
void UnlockGameModeManager::SetTutorialShown(GameMode) {}
bool UnlockGameModeManager::CheckForUnlockGameMode() { return false; }
GameMode UnlockGameModeManager::GetUnlocableGameMode() { return GameMode::None; }
void UnlockGameModeManager::CheckForDoubleShow() {}
void UnlockGameModeManager::SaveUnlockData() {}
void UnlockGameModeManager::SetToGameModeCard(GameMode, engine::Component&) {}
engine::Component* UnlockGameModeManager::GetMainMenuCardByGameMode(GameMode) { return nullptr; }
void UnlockGameModeManager::ClearGamemOdeCards() {}
}
