#include "table/overlays/DetailedCountDisplayNotification.hpp"

#include "app/NotificationManager.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "goals/slots/ActionProgressLocalization.hpp"
#include "table/breakdown/EORScoringChoice.hpp"
#include "table/breakdown/EORScoringController.hpp"
#include "table/overlays/CountCombination.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
REGISTER(DetailedCountDisplayNotification)

void DetailedCountDisplayNotification::ShowCount() {
  EORScoringSkipButton::OnSkipPressed.Add(*this, [this] { SkippAnimation(); });
  if (move->points == 0) return Reveal();
  StartRoutine(WalkThrough());
}
engine::Routine DetailedCountDisplayNotification::WalkThrough() {
  co_await engine::Seconds(.5);
  started = true;
  EORScoringSkipButton::SetSkipState();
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
                  ActionProgressLocalization::GetScoreLocalization(record.scoreAction));
  totalPoints += record.points;
  if (steps++ == 0) AddTotalText();
  const auto parts = combinations->GetAllInChildren<CountCombination>();
  if (record.points > 0 && appeared < parts.size()) parts[appeared++]->Appear();
  EORScoringController::ShowDetailedCardCombination(record.Cards->StringRepresentation());
  animationAddComplete = false;
  moveCount.Set();
}
void DetailedCountDisplayNotification::AddTotalText() {
  totalLabel->text = fmt::format("{} \n<white>{}</> points", move->isCrib ? "crib " : "hand", totalPoints);
}
void DetailedCountDisplayNotification::Reveal() {
  ShowMessage();
  playerScoreReveal.Set();
  StartRoutine(LeaveWhenRead());
}
engine::Routine DetailedCountDisplayNotification::LeaveWhenRead() {
  co_await engine::Seconds(1.6);
  co_await TutorialController::UntilRead();
  dismiss.Set();
}

void DetailedCountDisplayNotification::End() {
  if (!std::exchange(started, false)) return;
  NotificationManager::PostNotification(this, DETAILED_COUNT_ENDED_NOTIFICATION);
  EORScoringSkipButton::SetSkipDisable();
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
