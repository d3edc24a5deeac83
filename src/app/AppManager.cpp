#include "app/AppManager.hpp"

#include "app/AppSettings.hpp"
#include "app/StorageManager.hpp"
#include "app/assets/GameAssetData.hpp"
#include "core/rules/GameBoard.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/device.hpp"

namespace cribbage {
engine::Task<> AppManager::Initialize() {
  auto& device = services::TheDevice();
  for (auto& problem : FromJson(AppSettings::Get("device"), device.facts)) LogError("settings.json device{}", problem);
  services::LocalAnalytics::campaign = AppSettings::Text("installCampaign");
  // The operating system's word on the network comes a little later, as on a phone.
  engine::PostToMain([&device] { device.Report(Parse<services::Reachability>(AppSettings::Text("reachability"))); });
  return engine::Finished();
}
const Asset* AppManager::FindAsset(AssetTypeConfig type, AssetId id) { return GameAssetDataHolder::GetAsset(type, id); }
IAssetInstantiator& AppManager::AssetInstantiator() {
  static cribbage::AssetInstantiator instantiator;
  return instantiator;
}
std::string AppManager::GetMapedText(TextTypeEnum type, AssetId id) {
  return DefaultTextProvider::GetMapTextById(type, id);
}
void AppManager::SaveGame(GameBoard* board) { StorageManager::SaveGame(board); }
void AppManager::ClearSavedGame() {
  if (SavedGame()) StorageManager::SaveGame(nullptr);
}
GameBoard* AppManager::SavedGame() {
  GameBoard* board = StorageManager::SavedGame();
  return board && board->stage != GameStage::Ended ? board : nullptr;
}
bool AppManager::InProgressSavedGame() { return SavedGame() && SavedGame()->stage != GameStage::GameOver; }
GameMode AppManager::InProgressSavedGameMode() {
  const GameBoard* board = SavedGame();
  return board && !board->IsGameOver() ? board->configuration.gameMode : GameMode::None;
}
}
