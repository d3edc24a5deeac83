#pragma once
#include "core/ai/CribPlayerRandom.hpp"
#include "table/online/MultiplayerBehaviour.hpp"

namespace cribbage {
// Plays for the local player when his time has run out.
class TimeoutRandomMoveController : public Component {
 private:
  void Created() override;
  void OnTimerFired(const MoveTimerState& timer);
  void MakeRandomMove(GameBoard& board);
  void CloseDialogOf(GameStage stage);
  Ptr<CribPlayerRandom> randomPlayer = New<CribPlayerRandom>();
};
}
