#include "progression/social/FacebookLoginDialog.hpp"

#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/SessionManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "backend/auth/LoginDialogs.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/backend/backend.hpp"
#include "ui/InfoDialog.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
REGISTER(FacebookLoginSuccessDialog)
REGISTER(FacebookLoginDialog)
SCREEN(login, "the login with the social network") { FacebookLoginDialog::Show({}); }

void FacebookLoginSuccessDialog::FirstFrame() {
  done->clicked = [this] { Dismiss(); };
  profilePicture->photo = FacebookManager::ProfileSprite();
  if (const auto name = FacebookManager::CurrentUser().name; !name.empty()) welcomeText->text = name;
}

void FacebookLoginDialog::Show(std::function<void()> handler) {
  if (!services::HasStoresAndNetworks()) {
    InfoDialog::ShowLegacy("Log in", "Logins with social networks aren't possible here yet.", std::move(handler));
    return;
  }
  auto* dialog = LoadView<FacebookLoginDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::FacebookLoginDialog);
  if (dialog) dialog->completionHandler = std::move(handler);
}
void FacebookLoginDialog::Created() {
  PresentableCanvas::Created();
  LocalUserSettings::SetLastFacebookLoginPromptSession(SessionManager::SessionCount());
  welcomeDialog->Owner().SetActive(false);
  welcomeDialog->DialogFinished.Add(*this, [this] { Dismiss(); });
}
void FacebookLoginDialog::FirstFrame() {
  const auto overlay = ActivityOverlay::Show();
  AppController::LoginToFacebook([overlay, self = Ref(*this)](const std::string& error) {
    if (overlay) overlay->Dismiss();
    if (!error.empty()) FBLoginErrorDialog::Show(true);
    if (self) self->Dismiss();
  });
}
}
