#include "app/SavedGame.hpp"

#include "app/StorageManager.hpp"
#include "engine/preferences.hpp"

// FIXME: games are kept as soon as a board can be written.
namespace cribbage {
void ReadSavedGame() {}
GameBoard* StorageManager::SavedGame() { return nullptr; }
void StorageManager::SaveGame(GameBoard*) {}
void StorageManager::Save() { engine::Preferences::Save(); }
}
