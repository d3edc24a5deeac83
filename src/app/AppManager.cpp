#include "app/AppManager.hpp"

#include "engine/world.hpp"

// FIXME: assets, texts and the saved game are missing; a template is copied as an empty object of its name.
namespace cribbage {
namespace {
class EmptyInstantiator : public IAssetInstantiator {
 public:
  engine::Object& Instantiate(const ObjectTemplate& from, engine::Object* parent) override {
    return parent ? parent->AddChild(from.view) : engine::TheWorld().Add(from.view);
  }
};
}

engine::Task<> AppManager::Initialize() { return engine::Finished(); }
const Asset* AppManager::FindAsset(AssetTypeConfig, AssetId) { return nullptr; }
IAssetInstantiator& AppManager::AssetInstantiator() {
  static EmptyInstantiator instantiator;
  return instantiator;
}
std::string AppManager::GetMapedText(TextTypeEnum, AssetId id) { return std::string(id.name); }
void AppManager::SaveGame(GameBoard*) {}
void AppManager::ClearSavedGame() {}
GameBoard* AppManager::SavedGame() { return nullptr; }
bool AppManager::InProgressSavedGame() { return false; }
GameMode AppManager::InProgressSavedGameMode() { return GameMode(8); }
bool AppManager::InProgressFirstGame() { return false; }
}
