#include "table/online/TimerViewController.hpp"

#include "app/AppController.hpp"
#include "engine/machine.hpp"
#include "engine/world.hpp"
#include "table/online/ProfileInfoWidget.hpp"

namespace cribbage {
REGISTER(TimerViewController)

bool TimerViewController::IsRelevant(const MoveTimerState& running) const {
  const auto* board = AppController::ActiveGame();
  if (!board || !running.IsActive || !running.IsVisible) return false;
  const bool isLocal = Owner().Get<ProfileInfoWidgetMultiplayerStateController>()->IsLocalPlayer();
  return running.PlayerId < 0 || running.PlayerId == (isLocal ? board->MyPlayerId() : board->RemotePlayerId());
}
void TimerViewController::Frame() {
  constexpr double kHurry = 5;
  if (!timerController) timerController = engine::TheWorld().FindFirst<MultiplayerMoveTimerController>();
  if (!timerController) return;
  const auto& running = timerController->State();
  timer->SetActive(IsRelevant(running));
  if (!timer->ActiveSelf()) return;
  const double left = std::max(running.RemainingDuration(), 0.);
  timerLabel->text = fmt::format("{:.0f}", left);
  timerOverlay->fill = float(1 - left / running.DurationSeconds);
  if (left < kHurry) timer->Get<Machine>()->Set("hurry");
}
}
