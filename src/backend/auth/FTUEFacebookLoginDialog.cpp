/*
 * Shows the first login screen and leads the player's choice on to the first game or the main
 * menu. Created picks the panel and ties the buttons' ids to UserSelected, which starts the
 * Facebook, Apple or guest path. Successful logins go through LoadActualScene and guests through
 * LoginByGuest; both clear the flag that FirstFrame has set.
 */
#include "analytics/AnalyticsManager.hpp"
#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/StartArguments.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/AppleLogin.hpp"
#include "backend/auth/LoginDialogs.hpp"
#include "progression/social/FTUELoginButtonSorter.hpp"
#include "services/backend/backend.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// Where a new player begins: with a login, or as a guest.
class FTUEFacebookLoginDialog : public Component {
 public:
  Ref<Object> iosPanel, androidPanel;
  FIELDS(Component, iosPanel, androidPanel)

 private:
  void Created() override {
    AnalyticsManager::Log_Tutorial_LoginDisplayed();
    // The panel follows the Apple offer and not the platform: an iPhone too old for it gets
    // androidPanel.
    const bool withApple = AppleLogin::IsOffered();
    iosPanel->SetActive(withApple);
    androidPanel->SetActive(!withApple);
    for (auto* button : Owner().GetAllInChildren<CardSorterObject>()) {
      button->Owner().Get<Tap>()->clicked = [this, id = button->sortId] { UserSelected(id); };
      // Without stores and network only the guest button stays.
      if (button->sortId != "Guest" && !services::HasStoresAndNetworks()) button->Owner().SetActive(false);
    }
  }
  void FirstFrame() override {
    LocalUserSettings::SetFTUEFacebookLoginDisplayed(true);  // closed here, the next start comes back here
    LocalUserSettings::NewUserCheck::RecordInstall(PlayFabManager::PlayFabId());
    ConsentServiceManager::ShowConsentFlowByPlace("LoginScreen");
  }

  void UserSelected(const std::string& id) {
    if (auto* sorter = Owner().GetInChildren<FTUELoginButtonSorter>()) sorter->ButtonLoginPress(id);
    if (id == "Facebook") return UserSelectedLogin();
    if (id == "Apple") return UserSelectedAppleLogin();
    // Whatever id is neither Facebook nor Apple begins as a guest.
    UserSelectedGuest();
  }
  void UserSelectedLogin() {
    const auto overlay = ActivityOverlay::Show();
    // The login can outlast this dialog: an error is shown in any case, but only a dialog that is
    // still there moves on to the next scene.
    AppController::LoginToFacebook([overlay, self = Ref(*this)](const std::string& error) {
      if (overlay) overlay->Dismiss();
      if (!error.empty()) return FBLoginErrorDialog::Show(true);
      if (self) LoadActualScene("");
    });
  }
  void UserSelectedAppleLogin() {
    // LogIn brings its own overlay and error dialog, so only success is left to handle here.
    AppleLogin::LogIn([self = Ref(*this)](const std::string& error) {
      if (error.empty() && self) LoadActualScene("SIWA_");
    });
  }
  void UserSelectedGuest() {
    // The confirmation also leads to the Facebook login, which is not offered without stores and
    // network, so the guest starts at once.
    if (!services::HasStoresAndNetworks()) return LoginByGuest();
    GuestLoginConfirmationDialog::Show("FTUE", LoginByGuest, [self = Ref(*this)] {
      if (self) self->UserSelectedLogin();
    });
  }
  static void LoginByGuest() {
    AnalyticsManager::Log_Tutorial_LoginResult("Guest");
    LocalUserSettings::NewUserCheck::CheckAtNewUser(PlayFabManager::PlayFabId());
    LocalUserSettings::SetFTUEFacebookLoginDisplayed(false);
    AppController::StartFirstGame(0);
  }
  static void LoadActualScene(const std::string& prefix) {
    LocalUserSettings::SetFTUEFacebookLoginDisplayed(false);
    // One of the three is enough: a known account still in its first game goes back to it and,
    // after an Apple login, is reported as "SIWA_LoginNew".
    const bool isNew = PlayFabManager::IsNewAccount() || LocalUserSettings::NewUserCheck::IsNewUserFor185Builds.Get() ||
                       AppManager::InProgressFirstGame();
    AnalyticsManager::Log_Tutorial_LoginResult(prefix + (isNew ? "LoginNew" : "LoginReturning"));
    isNew ? AppController::StartFirstGame(0) : AppController::ShowMainMenu();
  }
};
REGISTER(FTUEFacebookLoginDialog)
SCREEN(first, "where a new player begins") { engine::TheWorld().Load("FTUEFacebookLogin").Forget(); }
}
