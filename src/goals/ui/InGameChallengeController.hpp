#pragma once
#include "goals/ui/CompletedChallenge.hpp"
#include "goals/ui/InProgressChallenge.hpp"
#include "goals/ui/RechargingChallenge.hpp"

namespace cribbage {
struct Notification;

// The running challenge at the table. Its only button starts it; any other tap opens the dialog.
class InGameChallengeController : public Component {
 public:
  Ptr<ActiveChallenge> challenge;
  Ref<AvailableChallenge> availableChallenge;
  Ref<InProgressChallenge> inProgressChallenge;
  Ref<CompletedChallenge> completedChallenge;
  Ref<RechargingChallenge> rechargingChallenge;
  Ref<Object> dailyGoalCompletedIndicator, temporaryGoalCompletedIndicator, fadePanelRect;
  FIELDS(Component, availableChallenge, inProgressChallenge, completedChallenge, rechargingChallenge,
         Optional(dailyGoalCompletedIndicator), Optional(temporaryGoalCompletedIndicator), fadePanelRect)
  void ShowChallenges();

 protected:
  void Created() override;
  void Enabled() override;

 private:
  void LoadChallenge();
  void Observe();
  void UpdateIndicators();
};
}
