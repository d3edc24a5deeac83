#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/profile/PlainName.hpp"
#include "progression/profile/PlayerProfileAvatarPanel.hpp"
#include "progression/profile/PlayerProfileDialog.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/profile/ProfileStats.hpp"
#include "progression/social/FacebookManager.hpp"
#include "ui/widgets/ProgressBar.hpp"

// The player in the lobby: his profile, or what stands there while it is switched off.
namespace cribbage {
// Calls it now, and whenever one of these has changed or another player has logged in.
template <class T>
static void Follow(T* self, std::initializer_list<NotificationName> changes, void (T::*show)()) {
  (self->*show)();
  NotificationManager::AddObserver(self, AppController::PlayerChangedNotification, show);
  for (auto change : changes) NotificationManager::AddObserver(self, change, show);
}

class PlayerProfileGoSwitcher : public Component {
 public:
  std::vector<Ref<Object>> _profileEnabledSceneObjects, _profileDisabledSceneObjects;
  FIELDS(Component, _profileEnabledSceneObjects, _profileDisabledSceneObjects)

 private:
  void Created() override {
    const bool isOn = PlayerProfileManager::IsPlayerProfileEnabled();
    for (auto& object : _profileEnabledSceneObjects) object->SetActive(isOn);
    for (auto& object : _profileDisabledSceneObjects) object->SetActive(!isOn);
  }
};
REGISTER(PlayerProfileGoSwitcher)

class PlayerProfileRevampedUserPanel : public Component {
 public:
  Ref<Label> levelText, playerName;
  Ref<Tap> playerProfileButton;
  Ref<PlayerProfileAvatarPanel> playerProfileAvatarPanel;
  FIELDS(Component, levelText, playerName, Optional(playerProfileButton), playerProfileAvatarPanel)
  void ProfileButtonPress() { PopupManager::ShowPopupWithClosePreviosly(New<PlayerProfilePopupController>()); }

 private:
  void FirstFrame() override {
    using Self = PlayerProfileRevampedUserPanel;
    Follow(this, {}, &Self::ShowProfile);
    Follow(this, {LevelManager::LevelUpdatedNotificaton}, &Self::ShowLevel);
    PlayerProfileManager::ProfileUpdated.Add(*this, [this] { ShowProfile(); });
    if (playerProfileButton) playerProfileButton->clicked = [this] { ProfileButtonPress(); };
  }
  void ShowProfile() {
    playerName->text = PlainName(PlayerProfileManager::CurrentPlayerProfile().Name());
    playerProfileAvatarPanel->ShowCurrentPlayer();
  }
  void ShowLevel() { levelText->text = std::to_string(LevelManager::level()); }
};
REGISTER(PlayerProfileRevampedUserPanel)

// The experience within the level.
class PlayerProfileProgressBar : public ProgressBar {
  void Created() override {
    Follow(this, {LevelManager::ExperienceUpdatedNotifiation}, &PlayerProfileProgressBar::Show);
  }
  void Show() { SetProgressBarValue(float(LevelManager::awardedXP()), float(LevelManager::xpThreshold())); }
};
REGISTER(PlayerProfileProgressBar)

// The player as the network knows him; a tap leads to his statistics.
class UserProfileButton : public Component {
 public:
  Ref<Picture> profileImage;
  Ref<Label> profileName, profileLevel;
  Ref<Slider> levelProgressBar;
  FIELDS(Component, Optional(profileImage), Optional(profileName), profileLevel, levelProgressBar)

 private:
  void FirstFrame() override {
    using Self = UserProfileButton;
    Follow(this, {FacebookManager::UserStateUpdatedNotification}, &Self::UpdateProfile);
    Follow(this, {LevelManager::LevelUpdatedNotificaton}, &Self::ShowLevel);
    Follow(this, {LevelManager::ExperienceUpdatedNotifiation}, &Self::ShowExperience);
    Owner().Get<Tap>()->clicked = [] { ProfileStats::OpenProfileScreen(); };
  }
  void UpdateProfile() {
    const bool isIn = FacebookManager::IsSignedIn();
    if (profileImage) profileImage->photo = isIn ? FacebookManager::ProfileSprite() : engine::Photo();
    if (profileName) profileName->text = isIn ? PlainName(FacebookManager::CurrentUser().first_name) : "Guest";
  }
  void ShowLevel() { profileLevel->text = std::to_string(LevelManager::level()); }
  void ShowExperience() {
    levelProgressBar->Set(float(LevelManager::awardedXP()) / float(std::max(LevelManager::xpThreshold(), 1)));
  }
};
REGISTER(UserProfileButton)

// The network's picture of whoever is signed in.
class ProfileImage : public Component {
  void FirstFrame() override { Follow(this, {FacebookManager::UserStateUpdatedNotification}, &ProfileImage::Show); }
  void Show() {
    Owner().Get<Picture>()->photo = FacebookManager::IsSignedIn() ? FacebookManager::ProfileSprite() : engine::Photo();
  }
};
REGISTER(ProfileImage)
}
