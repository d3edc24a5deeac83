#include "table/overlays/CountDisplayNotification.hpp"

#include "app/SoundManager.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "engine/time.hpp"
#include "table/breakdown/EORScoringController.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/game/GameContainer.hpp"
#include "table/overlays/CountCombination.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(CountDisplayNotification)

bool CountDisplayNotificationBase::IsDetailed(const GameBoard& board, const CountMove& move) {
  return board.IsMyMove(move) && EORScoringController::CanExplain(board) &&
         EORScoringController::DetailedScoringEnabled();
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
  StartRoutine(AddUp());
}
void CountDisplayNotification::Skip() {
  if (isComplete) return dismiss.Set();
  isHurried = true;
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

// The total comes with the pegs; then one combination after the other, and its cards rise with it.
engine::Routine CountDisplayNotification::AddUp() {
  constexpr double kPace = .45;
  const auto pause = [this] {
    return engine::Until(
        [this, end = engine::TheClock().Now() + kPace] { return isHurried || engine::TheClock().Now() >= end; });
  };
  auto* table = Owner().GetInParents<GameContainer>();
  const auto parts = combinations->GetAllInChildren<CountCombination>();
  totalLabel->text = std::to_string(move->points);
  for (auto* part : parts) {
    co_await pause();
    part->Appear();
    if (isHurried) continue;
    SoundManager::PlaySound("countStep");
    if (table) table->HintCards(part->Cards(), kPace * .6);
  }
  co_await pause();
  total.Set();
  if (!move->Autocount) co_await pause();
  ShowVerdict();
  isComplete = true;
  co_await engine::Seconds(1.2 + .25 * double(parts.size()));
  co_await TutorialController::UntilRead();
  dismiss.Set();
}

void CountDisplayNotificationBase::Sample() {
  move = New<CountMove>();
  CountingUtilities::CountHand(move.get(), CardCollection("7D,8C,8H,9S"), PlayingCard::Create("KC"), false);
}
}
