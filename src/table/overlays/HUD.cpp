#include "table/overlays/HUD.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "core/rules/Enums.hpp"
#include "ui/sidebar/Sidebar.hpp"

namespace cribbage {
REGISTER(HUD)

void HUD::Created() {
  const auto activates = [](Ref<Tap>& button, const char* notification, PowerupType type) {
    if (button)
      button->clicked = [notification, type] { NotificationManager::PostNotification({}, notification, type); };
  };
  if (menuButton) menuButton->clicked = [this] { ShowMenu(); };
  activates(goldenHandButton, "powerupActivated", PowerupType::GoldenHand);
  activates(undoButton, "powerupActivated", PowerupType::Undo);
  activates(moveHintButton, "moveHinpowerupActivated", PowerupType::MoveHint);
}
void HUD::ShowMenu() {
  if (!menuButton) return;
  PopupManager::PostBeginShowPopupNotification();
  PopupManager::ShowPopup(New<SidebarUiPopupController>(), false);
}
void HUD::ShowMoveHint(bool show) {
  // FIXME: move hints come with their power-up.
  if (!show) Set(moveHintButton, false);
}
void HUD::Back() {
  if (AppController::State() == ApplicationState::GameInProgress && !AppController::IsActiveGameFirst()) ShowMenu();
}
}
