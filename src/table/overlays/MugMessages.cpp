#include "table/overlays/MugMessages.hpp"

#include "engine/input.hpp"
#include "engine/time.hpp"

namespace cribbage {
REGISTER(MugResultPlate)
REGISTER(PostMugNotification)
REGISTER(MugSkipTimer)

void MugResultPlate::Write(const MugMove& move, bool isPlayers) {
  if (isPlayers)
    successLabel->text = move.points > 0 ? fmt::format("You mugged {} pts", move.points) : "No points mugged";
  else
    successLabel->text = fmt::format("Opponent mugged {} pts", move.points);
  pointLabel->text = std::to_string(move.points);
  undercountLabel->text = fmt::format("{} missed {} pts", isPlayers ? "You" : "Opponent", move.MissedPoints());
  // The rules write a mug's penalty as a loss.
  const int penalty = std::abs(move.Penalty);
  overcountLabel->text = penalty ? fmt::format("Overcount! -{}pts", penalty) : "Overcount! 0 pts";
}

void PostMugNotification::Show(const MugMove& mugMove, bool isPlayers, std::function<void()> handler) {
  PersistantNotificationController::Show(std::move(handler));
  (isPlayers ? mine : theirs)->Write(mugMove, isPlayers);
  const bool over = mugMove.Penalty != 0 || mugMove.MugOverCount > 0, under = mugMove.MissedPoints() > 0;
  if (isPlayers)
    (over ? playerMugOvercount : under ? playerMugUndercount : playerMug).Set();
  else
    (over ? opponentMugOvercount : under ? opponentMugUndercount : opponentMug).Set();
}
void PostMugNotification::Sample() {
  MugMove move;
  move.points = 4;
  move.PointAdjustment = -2;
  Show(move, true, {});
}

void MugSkipTimer::Enabled() {
  running = true;
  timeRemaining = timeout;
  buttonHilightSlider->Set(1);
}
void MugSkipTimer::Frame() {
  if (!running) return;
  timeRemaining -= float(engine::TheClock().Delta());
  buttonHilightSlider->Set(std::max(timeRemaining / timeout, 0.f));
  if (timeRemaining > 0 || engine::TheInput().Touched()) return;  // the finger may be on the other button
  running = false;
  Owner().Get<Button>()->clicked();
}
}
