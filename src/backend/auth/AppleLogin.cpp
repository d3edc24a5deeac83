/*
 * Offers the Apple login where the device can do it, runs it under an overlay and keeps a menu
 * button for it. Both the login and the button go by the account's own link flag to tell whether
 * Apple is linked.
 */
#include "backend/auth/AppleLogin.hpp"

#include "app/BundleVersionUtils.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/SystemInfoManager.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/auth/LoginDialogs.hpp"
#include "services/backend/backend.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
static bool IsLinked() { return AuthorizationManager::Instance().AccountInfo().LoginedToApple; }

bool AppleLogin::IsOffered() {
  // Checked from left to right, so the iOS version is compared only in an iOS build.
  return services::HasStoresAndNetworks() && SystemInfoManager::IsBuildIOS() &&
         BundleVersionUtils::DoesVersionMeetMinimum(LocalUserSettings::GetIOSVersion(), "13.0");
}
void AppleLogin::LogIn(std::function<void(const std::string&)> handler) {
  const auto overlay = ActivityOverlay::Show();
  AuthorizationManager::Instance().LoginToApple([overlay, handler](const std::string& error) {
    if (overlay) overlay->Dismiss();
    // An error on an account that is linked all the same counts as success: no dialog, and the
    // handler gets an empty string.
    if (!error.empty() && !IsLinked()) {
      LogError("SIWA auth error: {}", error);
      FBLoginErrorDialog::Show(false);
    }
    if (handler) handler(IsLinked() ? "" : error);
  });
}

// There while Apple may still be linked.
class SIWALoginMenuButton : public Component {
  void Created() override {
    if (!AppleLogin::IsOffered() || IsLinked()) return Owner().SetActive(false);
    Owner().SetActive(true);
    Owner().Get<Tap>()->clicked = [] { AppleLogin::LogIn({}); };
    NotificationManager::AddObserver(this, AuthorizationManager::UPDATE_ACCOUNT_INFO, [this] {
      if (IsLinked()) Owner().Destroy();
    });
  }
};
REGISTER(SIWALoginMenuButton)
}
