#pragma once
#include "app/NotificationName.hpp"
#include "table/overlays/CountDisplayNotification.hpp"

namespace cribbage {
// Walks through a count, one combination after the other, and lights up its cards on the table.
class DetailedCountDisplayNotification : public CountDisplayNotificationBase {
 public:
  static constexpr NotificationName DETAILED_COUNT_STARTED_NOTIFICATION{"DetailedCountStartedNotification"};
  static constexpr NotificationName DETAILED_COUNT_ENDED_NOTIFICATION{"DetailedCountEndedNotification"};
  void SkippAnimation();
  void AddTotalText();                                                  // in the middle of a step
  void SetAnimationAddCompleteState() { animationAddComplete = true; }  // at its end

 private:
  void ShowCount() override;
  void Skip() override { SkippAnimation(); }
  void Destroyed() override { End(), CountDisplayNotificationBase::Destroyed(); }
  engine::Routine WalkThrough();
  engine::Routine LeaveWhenRead();
  void ShowStep(const ExplanationMove& record);
  void Reveal();
  void End();
  Ref<Label> combinationText;
  Trigger moveCount{"Trig-MoveCount"}, playerScoreReveal{"Trig-PlayerScoreReveal"};
  FIELDS(CountDisplayNotificationBase, combinationText, moveCount, playerScoreReveal,
         &DetailedCountDisplayNotification::AddTotalText)
  bool animationAddComplete = false, started = false;
  size_t steps = 0, appeared = 0;
  int totalPoints = 0;
};
}
