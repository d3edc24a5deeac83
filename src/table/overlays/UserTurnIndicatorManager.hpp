#pragma once
#include "table/overlays/TurnIndicators.hpp"

namespace cribbage {
// Repeats the call for as long as a card of the player is awaited.
class UserTurnIndicatorManager : public Component {
 public:
  void Initialize(HandController& handController);
  bool TurnIndicatorIsActive() const { return _activeTurnIndicatorController != nullptr; }
  void SetActiveIndication(bool state);
  void EnablePlayerTurnIndication();
  void DisablePlayerTurnIndication();

 private:
  engine::Routine Indicate();
  std::unique_ptr<IUserTurnIndicatorControler> _activeTurnIndicatorController;
  bool _isActiveStatus = false;
  engine::RoutineHandle waiting;
};
}
