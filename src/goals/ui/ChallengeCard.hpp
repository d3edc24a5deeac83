#pragma once
#include "goals/ui/ChallengeController.hpp"

namespace cribbage {
struct Notification;
ENUMERATION(CardType, Challenge, DailyGoal, TemporaryGoal)

// The place of one task in the dialog. What lies on it follows the task from state to state.
class ChallengeCard : public Component {
 public:
  CardType cardType{};
  float levelUpDelay = 1;
  engine::View chargingChallengePrefab, inProgressChallengePrefab, newInProgressChallengePrefab,
      completeChallengePrefab;
  engine::Art gift;  // what a goal brings; challenges bring medals
  FIELDS(Component, cardType, levelUpDelay, chargingChallengePrefab, inProgressChallengePrefab,
         newInProgressChallengePrefab, completeChallengePrefab, gift)
  void ShowAnew();  // whatever its view has done

 protected:
  void Created() override;

 private:
  void Load();
  void Observe();
  void SetScaleByThreeDialog();
  void LoadChallenge();
  void LoadGoal(const Ptr<ActiveDailyGoal>& active, Ptr<ActiveDailyGoal> ChallengeController::*shownGoal);
  // Null when it shows the task in that state already, or can't.
  ChallengeController* ShowView(const engine::View* prefab, Counted& newTask);
  const engine::View* PrefabFor(GoalState state) const;
  void DestroyView();
  void OnCollected(const Notification& posted);

  Ref<ChallengeController> challengeController;
  Ptr<Counted> task;  // that it shows
  std::string shown;  // its view
};
}
