#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// Where a new player begins.
// FIXME: logins stand here as soon as there are accounts.
class FirstRunScene : public Component {
 public:
  Ref<Button> playAsGuest;
  FIELDS(Component, playAsGuest)

 private:
  // Closed here, the next start comes back here.
  void FirstFrame() override { LocalUserSettings::SetFTUEFacebookLoginDisplayed(true); }
  void Created() override {
    AnalyticsManager::Log_Tutorial_LoginDisplayed();
    playAsGuest->clicked = [] {
      AnalyticsManager::Log_Tutorial_LoginResult("Guest");
      LocalUserSettings::SetFTUEFacebookLoginDisplayed(false);
      AppController::StartFirstGame(0);
    };
  }
};
REGISTER(FirstRunScene)
}
