#include "table/overlays/CountDisplayNotification.hpp"

#include "app/AppController.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "table/EORScoringController.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/overlays/CountCombination.hpp"

namespace cribbage {
REGISTER(CountDisplayNotification)

bool CountDisplayNotificationBase::IsDetailed(const GameBoard& board, const CountMove& move) {
  const auto& configuration = board.configuration;
  return board.IsMyMove(move) && configuration.gameMode == GameMode::Classic &&
         EORScoringController::DetailedScoringEnabled() &&
         (AppController::IsActiveGameFirst() || (!configuration.countCards && !board.IsNetworkGame()));
}
const char* CountDisplayNotificationBase::ViewFor(const GameBoard& board, const CountMove& move) {
  if (!board.IsMyMove(move)) return "CountDisplayOpponent";
  return IsDetailed(board, move) ? "CountDisplayDetailed" : "CountDisplayPlayer";
}

void CountDisplayNotificationBase::Created() {
  Owner().Get<Tap>()->clicked = [this] { Skip(); };
}
void CountDisplayNotificationBase::FirstFrame() {
  if (isPlayer) headline->place.pos.y = GameSceneCheme::Get().GetCardSchemeData().playerScoreY;
  if (!move) return;
  CountGroup::ShowAll(*combinations, *move);
  ShowCount();
}
void CountDisplayNotificationBase::ShowMessage() {
  messageLabel->text = fmt::format("{} points for the {}", move->points, move->isCrib ? "crib" : "hand");
}

void CountDisplayNotification::ShowCount() {
  ShowMessage();
  ShowVerdict();
  StartRoutine(AddUp());
}
void CountDisplayNotification::ShowVerdict() {
  if (move->Autocount) return;
  if (move->IsPerfectCount()) {
    verdictLabel->text = "<goldstar> Perfect count!";
    perfect.Set();
  } else if (move->IsOverCount()) {
    verdictLabel->text = fmt::format("Over by {} points\n{} point penalty", move->OverCountedPoints(), move->Penalty);
    over.Set();
  } else if (move->IsUnderCount()) {
    verdictLabel->text = fmt::format("Missed {} points", move->MissedPoints());
    under.Set();
  }
}

// One combination after the other, quicker where there are many.
engine::Routine CountDisplayNotification::AddUp() {
  const auto parts = combinations->GetAllInChildren<CountCombination>();
  const double pause = std::min(.2, 1.2 / double(parts.size() + 1));
  int total = 0;
  for (auto& part : parts) {
    co_await engine::Seconds(pause);
    totalLabel->text = std::to_string(total += part->Points());
    part->Appear();
  }
  totalLabel->text = std::to_string(move->points);
}

void CountDisplayNotificationBase::Sample() {
  move = New<CountMove>();
  CountingUtilities::CountHand(move.get(), CardCollection("7D,8C,8H,9S"), PlayingCard::Create("KC"), false);
}
}
