#include "goals/wheel/DailyWheelPopupProvider.hpp"

#include "app/NetCheckerManager.hpp"
#include "app/NotificationManager.hpp"
#include "goals/wheel/DailyWheelController.hpp"

namespace cribbage {
REGISTER(DailyWheelButton)

void DailyWheelPopupProvider::Initialize(IUIPopupManager& manager) {
  if (NetCheckerManager::InternetConnectonIsAvalible() && DailyWheelController::CanShowDailySpin())
    manager.SetPopupWaitList(this);
}
std::optional<WaitForDialogResult> DailyWheelPopupProvider::ShowPopup() {
  const WaitForDialogResult closed;
  DailyWheelController::ShowDailyWheelPopup([closed] { closed.Complete(); });
  return closed;
}
void DailyWheelPopupProvider::ClosePopup() { DailyWheelController::CloseDailyWheelPopup(); }

void DailyWheelButton::Created() {
  const auto show = [this] { Owner().SetActive(DailyWheelController::IsSpinWaiting()); };
  NotificationManager::AddObserver(this, DailyWheelController::StateChanged, show);
  show();
}
void DailyWheelButton::FirstFrame() {
  Owner().Get<Tap>()->clicked = [] { PopupManager::ShowPopup(New<DailyWheelPopupProvider>(), true); };
}
}
