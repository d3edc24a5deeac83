/*
 * Writes the state of one player's move timer into a label. FirstFrame listens to the controller's
 * started, fired and reset signals and lets through those meant for playerId or for both players.
 * A start launches a coroutine that rewrites the label every frame; a fire or a reset stops it and
 * leaves a fixed text.
 */
#include <fmt/chrono.h>

#include "app/AppController.hpp"
#include "engine/world.hpp"
#include "table/online/MultiplayerMoveTimerController.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// At an online table: how one player's move timer stands. Only a tester sees it.
class TimerDebugViewController : public Component {
 public:
  using TimerState = MultiplayerMoveTimerController::TimerState;
  int playerId = 0;
  Ref<Label> debugText;
  FIELDS(Component, playerId, debugText)

 private:
  void Created() override {
    // Outside debug mode the whole owning object goes, not just this component.
    if (!AppController::IsDebug()) Owner().Destroy();
  }
  void FirstFrame() override;
  void OnTimerStarted(const TimerState& state) {
    // The earlier coroutine has to stop first, or two of them would write different states into
    // the same label.
    StopCoroutineIfNeeded();
    updateTextCoroutine = StartRoutine(UpdateTextCoroutine(state));
  }
  void OnTimerEnded(const char* text) {
    // Stopped before the text is set, as a running coroutine would overwrite it in the next frame.
    StopCoroutineIfNeeded();
    debugText->text = text;
  }
  void StopCoroutineIfNeeded() { updateTextCoroutine.Stop(); }
  // The state is taken by value because the coroutine outlives the signal call whose reference it
  // came from.
  engine::Routine UpdateTextCoroutine(TimerState state);
  engine::RoutineHandle updateTextCoroutine;
};
REGISTER(TimerDebugViewController)

void TimerDebugViewController::FirstFrame() {
  auto* timers = engine::TheWorld().FindFirst<MultiplayerMoveTimerController>();
  if (!timers) return;
  const auto hear = [this](auto& signal, auto then) {
    signal.Add(*this, [this, then](const TimerState& state) {
      if (state.PlayerId == TimerState::BothPlayers || state.PlayerId == playerId) then(state);
    });
  };
  hear(timers->OnTimerStarted, [this](auto& state) { OnTimerStarted(state); });
  hear(timers->OnTimerFired, [this](auto&) { OnTimerEnded("Timer fired!"); });
  hear(timers->OnTimerReset, [this](auto&) { OnTimerEnded("Timer reset..."); });
}

static std::string TimeSpanText(double seconds) {
  // Rounds to whole milliseconds, so that %T prints three decimals: 12.3456 seconds become 12346
  // ms, shown as 00:00:12.346.
  return fmt::format("{:%T}", std::chrono::milliseconds(std::llround(seconds * 1000)));
}
engine::Routine TimerDebugViewController::UpdateTextCoroutine(TimerState state) {
  const auto yes = [](bool is) { return is ? "True" : "False"; };
  // The wait is the loop's step, so the first text appears without a frame's delay. The loop has
  // no end of its own and runs until the handle is stopped. With a duration of 30 seconds and 12
  // remaining it shows 18 of 30, and -12.
  for (;; co_await engine::NextFrame()) {
    const double remaining = state.RemainingDuration();
    debugText->text =
        fmt::format("Player: {}\nActive: {}\nVisible: {}\nTime: {}/{} [-{}]", state.PlayerId, yes(state.IsActive),
                    yes(state.IsVisible), TimeSpanText(state.DurationSeconds - remaining),
                    TimeSpanText(state.DurationSeconds), TimeSpanText(remaining));
  }
}
}
