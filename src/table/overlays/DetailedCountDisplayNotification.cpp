#include "table/overlays/DetailedCountDisplayNotification.hpp"

#include "app/NotificationManager.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "table/game/GameContainer.hpp"
#include "table/overlays/CountCombination.hpp"

namespace cribbage {
REGISTER(DetailedCountDisplayNotification)

static const char* DisplayNameOf(ScoreAction action) {
  static constexpr const char* names[] = {
      "",        "Nob",           "15s",       "31s",       "Last Cards", "GO",        "Pairs",   "Triples",
      "Quads",   "Straights",     "Straights", "Straights", "Straights",  "Straights", "Flush 4", "Flush 4 in Crib",
      "Flush 5", "Point Doublers"};
  return size_t(action) < std::size(names) ? names[size_t(action)] : "";
}

void DetailedCountDisplayNotification::ShowCount() {
  if (move->points == 0) return Reveal();
  StartRoutine(WalkThrough());
}
engine::Routine DetailedCountDisplayNotification::WalkThrough() {
  co_await engine::Seconds(.5);
  started = true;
  NotificationManager::PostNotification(this, DETAILED_COUNT_STARTED_NOTIFICATION);
  for (auto& record : move->explanation) {
    ShowStep(*record);
    co_await engine::Until([this] { return animationAddComplete; });
    co_await engine::Seconds(.3);
  }
  End();
  Reveal();
}

void DetailedCountDisplayNotification::ShowStep(const ExplanationMove& record) {
  combinationText->text =
      fmt::format("<white>{}</> points for {}", CountingUtilities::GetScoreForAction(record.scoreAction),
                  DisplayNameOf(record.scoreAction));
  totalPoints += record.points;
  if (steps++ == 0) AddTotalText();
  const auto parts = combinations->GetAllInChildren<CountCombination>();
  if (record.points > 0 && appeared < parts.size()) parts[appeared++]->Appear();
  if (auto* table = Owner().GetInParents<GameContainer>()) table->HintCards(*record.Cards);
  animationAddComplete = false;
  moveCount.Set();
}
void DetailedCountDisplayNotification::AddTotalText() {
  totalLabel->text = fmt::format("{} \n<white>{}</> points", move->isCrib ? "crib " : "hand", totalPoints);
}
void DetailedCountDisplayNotification::Reveal() {
  ShowMessage();
  playerScoreReveal.Set();
}

void DetailedCountDisplayNotification::End() {
  if (std::exchange(started, false)) NotificationManager::PostNotification(this, DETAILED_COUNT_ENDED_NOTIFICATION);
}
void DetailedCountDisplayNotification::SkippAnimation() {
  End();
  Owner().Get<NotificationController>()->NotificationClosed();
}

// On the state that shows one step.
class DetailedScoreMoveAnimationState : public engine::StateBehaviour {
  void Left(Machine&) override {
    if (auto* count = Owner().GetInParents<DetailedCountDisplayNotification>()) count->SetAnimationAddCompleteState();
  }
};
REGISTER(DetailedScoreMoveAnimationState)
}
