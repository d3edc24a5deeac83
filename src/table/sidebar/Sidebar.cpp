#include "table/sidebar/Sidebar.hpp"

#include "ads/BannerInvoker.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/StartArguments.hpp"
#include "multiplayer/ConnectionManager.hpp"

namespace cribbage {
REGISTER(Sidebar)
SCREEN(menu, "the side menu") {
  Sidebar::Show([] {});
}

std::optional<WaitForDialogResult> SidebarUiPopupController::ShowPopup() {
  const auto* sidebar = Sidebar::Show(PopupManager::PostEndShowPopupNotification);
  if (!sidebar) return {};
  return WaitForDialogResult(*sidebar);  // it may go with its scene
}

static bool InGame() { return AppController::State() == ApplicationState::GameInProgress; }

GeneralUIAssetId Sidebar::GetPrefabPath() {
  if (!InGame()) return GeneralUIAssetId::SidebarMainMenu;
  return ConnectionManager::InRoom() ? GeneralUIAssetId::SidebarInGameMultiplayer : GeneralUIAssetId::SidebarInGame;
}
Sidebar* Sidebar::Show(std::function<void()> completionHandler) {
  auto* view = LoadView<Sidebar>(AssetTypeConfig::GeneralUIView, GetPrefabPath());
  if (!view) return completionHandler(), nullptr;
  view->_completionHandler = std::move(completionHandler);
  instance = view;
  return view;
}

void Sidebar::FirstFrame() {
  NotificationManager::AddObserver(this, Notifications::SidebarAnimationEnded, &Sidebar::DismissAfterAnimation);
  if (InGame()) BannerInvoker::HideBanner();
}
void Sidebar::DismissAfterAnimation() {
  if (InGame()) BannerInvoker::TryShowBanner();
  if (instance) instance->Dismiss();
}
// However it ends, the queue hears of it.
void Sidebar::Gone() {
  if (const auto handler = std::exchange(_completionHandler, {})) handler();
}
void Sidebar::DismissFromController() { SidebarController::Dismiss(); }
}
