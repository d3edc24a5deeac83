#include "app/NetCheckerManager.hpp"
#include "app/NotificationManager.hpp"
#include "engine/world.hpp"
#include "goals/ChallengeManager.hpp"
#include "goals/DailyGoalManager.hpp"
#include "goals/TemporaryGoalManager.hpp"
#include "goals/ui/ChallengesDialog.hpp"
#include "table/lobby/MainMenuController.hpp"
#include "table/lobby/PlayNowBtnController.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
// What else waits to be said comes first.
static engine::Routine PlayAfterPopups() {
  co_await engine::Until([] { return !PopupManager::IsActive(); });
  PlayNowBtnController::StartGameClassicManual();
}

// From the tasks straight to the next game, once nothing is left to take.
class PlayOnButton : public Component {
  void FirstFrame() override {
    Owner().Get<Tap>()->clicked = [this] { PlayOn(); };
    for (const NotificationName change :
         {ChallengeManager::ChallengeCreatedNotification, ChallengeManager::ChallengeUpdatedNotification,
          DailyGoalManager::GoalCreatedNotification, DailyGoalManager::GoalUpdatedNotification,
          TemporaryGoalManager::GoalCreatedNotification, TemporaryGoalManager::GoalUpdatedNotification})
      NotificationManager::AddObserver(this, change, [this] { Offer(); });
    Offer();
  }
  void Offer() {
    const bool online = NetCheckerManager::InternetConnectonIsAvalible();  // gifts wait for it
    const auto isGift = [=](const Ptr<ActiveDailyGoal>& goal) { return online && goal && goal->isCompleted(); };
    const auto task = ChallengeManager::ActiveChallenge();
    const bool isUnderWay = !task || task->state == ChallengeState::Started || task->state == ChallengeState::Charging;
    Owner().SetActive(engine::TheWorld().FindFirst<MainMenuController>() && isUnderWay &&
                      !isGift(DailyGoalManager::activeDailyGoal()) &&
                      !isGift(TemporaryGoalManager::activeTemporaryGoal()));
  }
  void PlayOn() {
    auto* dialog = Owner().GetInParents<ChallengesDialog>();
    auto* lobby = engine::TheWorld().FindFirst<MainMenuController>();
    if (!lobby || !dialog->CanDismiss() || std::exchange(dialog->playsOn, true)) return;
    dialog->Dismiss();
    lobby->StartRoutine(PlayAfterPopups());
  }
};
REGISTER(PlayOnButton)
}
