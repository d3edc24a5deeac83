#include "goals/ui/ChallengesPopupController.hpp"

#include "goals/GoalsSystem.hpp"

namespace cribbage {
void ChallengesPopupController::Initialize(IUIPopupManager& manager) {
  isMainPriority = ChallengesDialog::IsFirstTimeGameOver();
  if (ChallengesDialog::ShouldShow() &&
      GoalsSystemManager::Instance().GoalsSystemType() == EnumGoalsSystem::oldGoalsSystem)
    manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> ChallengesPopupController::ShowPopup() {
  const WaitForDialogResult closed;
  ChallengesDialog::Show(source, [closed] { closed.Complete(); });
  return closed;
}
}
