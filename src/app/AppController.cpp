#include "app/AppController.hpp"

#include "app/TestFlightUtility.hpp"
#include "backend/PlayFabManager.hpp"
#include "engine/object.hpp"

// FIXME: scenes, games, login and start-up duties are missing; only the states are kept.
namespace cribbage {
engine::Ref<AppController> AppController::shared;
static ApplicationLaunchState launchState = ApplicationLaunchState::FirstLaunch;

engine::Task<> AppController::Initialize() {
  shared = this;
  return engine::Finished();
}
AppController* AppController::SharedController() { return shared.Get(); }
ApplicationState AppController::State() { return shared ? shared->currentState : ApplicationState::Loading; }
ApplicationState AppController::PreviousState() { return shared ? shared->previousState : ApplicationState::Loading; }
void AppController::UpdateCurrentState(ApplicationState state) {
  if (state != currentState) previousState = std::exchange(currentState, state);
}
ApplicationLaunchState AppController::ApplicationLaunchState() { return launchState; }
void AppController::SetApplicationLaunchState(cribbage::ApplicationLaunchState state) { launchState = state; }

GameBoard* AppController::ActiveGame() { return nullptr; }
void AppController::SetAciveGame(GameBoard*) {}
GameConfiguration* AppController::ActiveConfiguration() { return nullptr; }
void AppController::SetConfiguration(GameConfiguration*) {}
bool AppController::IsActiveGameFirst() { return false; }
bool AppController::IsItCurrentGameIsNew() { return false; }
void AppController::ShowMainMenu() {}
void AppController::ShowConfiguration(GameConfiguration*) {}
void AppController::StartGame(GameBoard*) {}
void AppController::StartFirstGame(int) {}
void AppController::ResumeSavedGame() {}
void AppController::ExitGame() {}
void AppController::LoadMultiplayer(bool) {}
void AppController::RunAfterDelay(double, std::function<void()>) {}
void AppController::DestroySceneObject(engine::Object* object) {
  if (object) object->Destroy();
}

bool AppController::IsDebug() {
  return TestFlightUtility::IsTestFlightBuild() || PlayFabManager::HasPlayerTag("Debug");
}
bool AppController::AdsDisable() { return false; }
bool AppController::IsValidSessionForAds() { return false; }
bool AppController::IsPaidUser() { return false; }
bool AppController::NeedShowTutorial() { return false; }
void AppController::SetShowTutorialRequirement(bool) {}
bool AppController::HasCompletedFTUE() { return true; }
int AppController::VolumeLevel() { return 2; }
void AppController::SetVolumeLevel(unsigned) {}
void AppController::SetNormalFramerate() {}
void AppController::SetLowFramerate() {}
void AppController::ResetApplication() {}
}
