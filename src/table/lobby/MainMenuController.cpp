#include "table/lobby/MainMenuController.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/StorageManager.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
REGISTER(MainMenuController)

static void PlayMode(GameMode mode) {
  AppController::StartGame(GameBoard::BoardWithConfiguration(GameConfiguration(mode)));
}
void MainMenuController::FirstFrame() {
  classic->clicked = [] { PlayMode(GameMode::Classic); };
  shotgun->clicked = [] { PlayMode(GameMode::Shotgun); };
  resume->clicked = [] { AppController::ResumeSavedGame(); };
  const GameBoard* saved = StorageManager::SavedGame();
  resume->Owner().SetActive(saved && AppController::CanBeResumed(*saved));
  hasBeenDisplayed = true;
  NotificationManager::PostNotification(Notifications::MainMenuLoaded);
}
}
