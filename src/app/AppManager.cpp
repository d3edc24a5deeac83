#include "app/AppManager.hpp"

#include "app/assets/GameAssetData.hpp"
#include "engine/world.hpp"

namespace cribbage {
engine::Task<> AppManager::Initialize() { return engine::Finished(); }
const Asset* AppManager::FindAsset(AssetTypeConfig type, AssetId id) { return GameAssetDataHolder::GetAsset(type, id); }
IAssetInstantiator& AppManager::AssetInstantiator() {
  static cribbage::AssetInstantiator instantiator;
  return instantiator;
}
std::string AppManager::GetMapedText(TextTypeEnum type, AssetId id) {
  return DefaultTextProvider::GetMapTextById(type, id);
}
void AppManager::SaveGame(GameBoard*) {}
void AppManager::ClearSavedGame() {}
GameBoard* AppManager::SavedGame() { return nullptr; }
bool AppManager::InProgressSavedGame() { return false; }
GameMode AppManager::InProgressSavedGameMode() { return GameMode::None; }
bool AppManager::InProgressFirstGame() { return false; }
}
