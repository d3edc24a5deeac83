#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/FacebookLoginPrompt.hpp"
#include "backend/auth/FacebookLoginReward.hpp"
#include "backend/auth/LoginDialogs.hpp"
#include "progression/profile/ProfileStats.hpp"
#include "progression/social/FacebookLoginDialog.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/backend/backend.hpp"
#include "ui/Overlays.hpp"

// The menus' ways to a login with the social network.
namespace cribbage {
using State = FacebookManagerState;
static const char* Word(bool is) { return is ? "True" : "False"; }

// There while nobody has signed in; a login that was undone brings it back.
class FacebookLoginMenuButton : public Component {
  void Created() override {
    const bool isIn = FacebookManager::IsSignedIn(), isComing = FacebookManager::IsSigningIn();
    AuthorizationLogComponent::Instance().AddLog(
        fmt::format("FB IsSignedIn {} IsSigningIn{}", Word(isIn), Word(isComing)));
    Owner().SetActive(!isIn && !isComing && services::HasStoresAndNetworks());
    Owner().Get<Tap>()->clicked = [] { FacebookLoginDialog::Show({}); };
    NotificationManager::AddObserver(this, FacebookManager::UserStateUpdatedNotification, [this] {
      AuthorizationLogComponent::Instance().AddLog(
          fmt::format("FB IsSignedIn {}", Word(FacebookManager::IsSignedIn())));
      Owner().SetActive(!FacebookManager::IsSignedIn() && services::HasStoresAndNetworks());
    });
  }
};
REGISTER(FacebookLoginMenuButton)

// Shows one of three buttons: log in, wait, or the way to the profile.
class FacebookProfileButton : public Component {
 public:
  Ref<Button> loginButton, profileButton, signingInButton;
  FIELDS(Component, loginButton, profileButton, signingInButton)

 private:
  void Created() override {
    loginButton->clicked = [this] { HandleClick(); };
    signingInButton->clicked = [this] { HandleClick(); };  // a profile that never came would leave it there for good
    profileButton->clicked = [] { ProfileStats::OpenProfileScreen(); };
    ShowState();
    NotificationManager::AddObserver(this, FacebookManager::UserStateUpdatedNotification,
                                     &FacebookProfileButton::ShowState);
  }
  void ShowState() {
    const auto state = FacebookManager::State();
    const bool has = services::HasStoresAndNetworks();  // whether it shows itself is others' decision
    loginButton->Owner().SetActive(has && state == State::Initialized);
    signingInButton->Owner().SetActive(has && (state == State::SigningIn || state == State::LoadingUserData));
    profileButton->Owner().SetActive(has && state == State::Ready);
  }
  static void LogLoginResult() {
    AnalyticsManager::Log_LoginResult(PlayFabManager::IsNewAccount() ? "LoginNew" : "LoginReturning");
  }
  void HandleClick() {
    if (SystemInfoManager::IsRuntimeIOS())
      return FacebookLoginPrompt::Show(
          [](bool loggedIn) {
            if (loggedIn) LogLoginResult();
          },
          true);
    const auto overlay = ActivityOverlay::Show();
    AppController::LoginToFacebook([overlay](const std::string& error) {
      if (overlay) overlay->Dismiss();
      error.empty() ? LogLoginResult() : FBLoginErrorDialog::Show(true);
    });
  }
};
REGISTER(FacebookProfileButton)

// There where somebody can log in at all.
class SocialLogins : public Component {
  void Created() override { Owner().SetActive(services::HasStoresAndNetworks()); }
};
REGISTER(SocialLogins)

// The coins that a login brings, on the edge of its button.
class FBRewardState : public Component {
 public:
  float panelWidth = 0;  // makes room for the badge; 0: it needs none
  Ref<Object> coinImageObect;
  FIELDS(Component, panelWidth, coinImageObect)

 private:
  void FirstFrame() override {
    const bool hasReward = FacebookLoginReward::Instance().ShowFacebookLoginReward();
    coinImageObect->SetActive(hasReward);
    if (hasReward && panelWidth > 0) Owner().SetSize({panelWidth, Owner().Size().y});
  }
};
REGISTER(FBRewardState)

// "500 free coins", where there are any.
class CoinRewardPanel : public Component {
  void Created() override {
    const auto& reward = FacebookLoginReward::Instance();
    Owner().SetActive(reward.ShowFacebookLoginReward());
    Owner().GetInChildren<Label>(true)->text = fmt::format("{} free coins", reward.RewarCoins());
  }
};
REGISTER(CoinRewardPanel)
}
