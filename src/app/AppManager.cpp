#include "app/AppManager.hpp"

#include "app/assets/GameAssetData.hpp"
#include "engine/world.hpp"

// FIXME: the saved game is missing; a template is copied as an empty object of its name.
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
const Asset* AppManager::FindAsset(AssetTypeConfig type, AssetId id) { return GameAssetDataHolder::GetAsset(type, id); }
IAssetInstantiator& AppManager::AssetInstantiator() {
  static EmptyInstantiator instantiator;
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
