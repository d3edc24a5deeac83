#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/ConfirmDeleteDialog.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "table/sidebar/Sidebar.hpp"

namespace cribbage {
// Runs others' actions each time its object is enabled, also for parts that are hidden themselves.
class OnEnableForwarder : public Component {
 public:
  void Register(const Component& owner, std::function<void()> action) { enabled.Add(owner, std::move(action)); }

 private:
  void Enabled() override { enabled(); }
  engine::Signal<> enabled;
};
REGISTER(OnEnableForwarder)

class SidebarTutorialButton : public Component {
  void Created() override {
    Owner().Get<Button>()->clicked = [this] {
      PopupManager::DisablePostNotificationEndShowPopup();
      const Ref<SidebarController> menu(Owner().GetInParents<SidebarController>());
      if (menu) menu->StartTutorial();
      if (auto* sidebar = Owner().GetInParents<Sidebar>()) sidebar->PresentableCanvas::Dismiss();
    };
  }
};
REGISTER(SidebarTutorialButton)

class SidebarDeleteAccountButton : public Component {
  void Created() override {
    Owner().Get<Button>()->clicked = [] {
      PopupManager::DisablePostNotificationEndShowPopup();
      SidebarController::Dismiss();
      ConfirmDeleteDialog::Show();
      PopupManager::EnablePostNotificationEndShowPopup();
    };
    Object& parent = *Owner().Parent();
    auto* forwarder = parent.Get<OnEnableForwarder>();
    if (!forwarder) forwarder = &parent.Add<OnEnableForwarder>();
    forwarder->Register(*this, [this] { OnEnableForwarded(); });
    for (auto changed : {AuthorizationManager::UPDATE_ACCOUNT_INFO, FacebookManager::UserStateUpdatedNotification})
      NotificationManager::AddObserver(this, changed, &SidebarDeleteAccountButton::OnEnableForwarded);
    OnEnableForwarded();
  }
  void OnEnableForwarded() {
    const bool hasAccount =
        AuthorizationManager::Instance().AccountInfo().LoginedToApple || FacebookManager::IsSignedIn();
    Owner().SetActive(hasAccount &&
                      VariableManager::GetVariable(ABTestPredefinedVariable::menuSidebarShowDeleteAccount, true));
  }
};
REGISTER(SidebarDeleteAccountButton)

// Shows the sound level and moves to the next one.
class SoundButton : public Component {
 public:
  Ref<Picture> soundButtonImage;
  std::vector<engine::Art> sprites;
  FIELDS(Component, soundButtonImage, sprites)

 private:
  void FirstFrame() override {
    Owner().Get<Tap>()->clicked = [] { AppController::ToggleSound(); };
    UpdateIcon();
    NotificationManager::AddObserver(this, Notifications::SoundUpdated, &SoundButton::UpdateIcon);
  }
  void UpdateIcon() { soundButtonImage->art = sprites.at(size_t(AppController::VolumeLevel())); }
};
REGISTER(SoundButton)
}
