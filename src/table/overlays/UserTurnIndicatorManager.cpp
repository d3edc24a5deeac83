#include "table/overlays/UserTurnIndicatorManager.hpp"

#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(UserTurnIndicatorManager)

void UserTurnIndicatorManager::Initialize(HandController& handController) {
  _activeTurnIndicatorController = ABTestTurnBuilder::GetTurnIndicatorController();
  if (_activeTurnIndicatorController) _activeTurnIndicatorController->Initialize(handController);
}

void UserTurnIndicatorManager::SetActiveIndication(bool state) {
  if (!TurnIndicatorIsActive() || !TutorialController::IsFinish()) return;
  _isActiveStatus = state;
  if (state)
    EnablePlayerTurnIndication();
  else
    DisablePlayerTurnIndication();
}
void UserTurnIndicatorManager::EnablePlayerTurnIndication() {
  if (_isActiveStatus && TurnIndicatorIsActive() && !waiting.Running()) waiting = StartRoutine(Indicate());
}
void UserTurnIndicatorManager::DisablePlayerTurnIndication() {
  waiting.Stop();
  if (TurnIndicatorIsActive()) _activeTurnIndicatorController->SetIndicatorActive(false, {});
}

engine::Routine UserTurnIndicatorManager::Indicate() {
  co_await engine::Seconds(_activeTurnIndicatorController->DelayForTurnIndicationStart());
  _activeTurnIndicatorController->SetIndicatorActive(true, [self = Ref(this)] {
    if (self) self->EnablePlayerTurnIndication();
  });
}
}
