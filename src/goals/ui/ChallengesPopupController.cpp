#include "goals/ui/ChallengesPopupController.hpp"

#include "goals/ChallengeManager.hpp"

namespace cribbage {
REGISTER(ChallengesButton)

// Under another generation of goals, or without the back end's lists, there is none.
static bool AreChallengesPlayed() {
  return GoalsSystemManager::Instance().GoalsSystemType() == EnumGoalsSystem::oldGoalsSystem &&
         ChallengeManager::ActiveChallenge();
}
void ChallengesPopupController::Initialize(IUIPopupManager& manager) {
  isMainPriority = ChallengesDialog::IsFirstMedalDue();
  if (ChallengesDialog::ShouldShow() && AreChallengesPlayed()) manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> ChallengesPopupController::ShowPopup() {
  if (!AreChallengesPlayed()) return {};
  const WaitForDialogResult closed;
  // What was due stays due, though the lobby forgets the game meanwhile.
  (isMainPriority ? ChallengesDialog::ShowFTUE : ChallengesDialog::Show)(source, [closed] { closed.Complete(); });
  return closed;
}

void ChallengesButton::FirstFrame() {
  Owner().Get<Tap>()->clicked = [] {
    PopupManager::ShowPopup(New<ChallengesPopupController>(ChallengesSource::MainMenuButton), true);
  };
}
}
