#include "backend/ConfirmDeleteDialog.hpp"

#include "app/AppController.hpp"
#include "app/AppSettings.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/SureCall.hpp"
#include "backend/auth/Commands.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "engine/preferences.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/browser.hpp"
#include "ui/Overlays.hpp"
#include "ui/PopupManager.hpp"

namespace cribbage {
REGISTER(ConfirmDeleteDialog)
SCREEN(delete, "the account's end") { ConfirmDeleteDialog::Show(); }

void ConfirmDeleteDialog::Show() {
  LoadView<ConfirmDeleteDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ConfirmDeleteDialog);
}
void ConfirmDeleteDialog::Created() {
  PresentableCanvas::Created();
  confirm->clicked = [this] { Confirm(); };
  cancel->clicked = [this] { Cancel(); };
  quitGame->clicked = [] { QuitGame(); };
  ownCoins->text = FormatText("{0:N0} coins", {PlayFabManager::CoinBalance()});
  ownLevel->text = FormatText("Level {0}", {LevelManager::level()});
  if (const auto* look = LeagueManager::GetDifficultyAsset(LeagueManager::CurrentLeague()))
    leagueIcon->art.name = look->Icon, ownLeague->text = look->Name + " league";
}
void ConfirmDeleteDialog::QuitGame() {
  services::OpenAddress(AppSettings::Text("accountDeletionLink"));
  engine::TheWorld().isOver = true;
}
void ConfirmDeleteDialog::Confirm() { Delete().Forget(); }
void ConfirmDeleteDialog::Cancel() { mayBeCut ? KeepAccount().Forget() : Dismiss(); }

static bool HasDone(const BackendAnswer<EmptyResult>& answer, const std::string& identity) {
  answer.result ? LogInfo("Successfully unlinked {}!", identity)
                : LogError("Error unlinking {}: {}", identity, answer.error.ErrorMessage);
  return bool(answer.result);
}
// Afterwards the buttons that offer a login must be there again, and nothing may log in by itself.
static void ForgetFacebook() {
  FacebookManager::Signout();
  LocalUserSettings::SetHasLoggedInToFacebook(false);
  engine::Preferences::Save();  // also for a start after a kill
}
static engine::Task<bool> UnlinkIdentities() {
  const auto& account = AuthorizationManager::Instance().AccountInfo();
  // First, so that no other device links them again by itself.
  if (!HasDone(co_await UnlinkCommand::KeepCut(), "other devices")) co_return false;
  if (account.LoginedToApple && !HasDone(co_await UnlinkCommand::Apple(), "apple")) co_return false;
  if (account.LoginedToFacebook) {
    if (!HasDone(co_await UnlinkCommand::Facebook(), "facebook")) co_return false;
    ForgetFacebook();
  }
  co_return true;
}
static void RefreshAccountInfo() {
  AccountInfoCommand::GetAccountInfo(
      [](const UserAccountInfo& info) { AuthorizationManager::Instance().UpdateAccountInfo(info); });
}

// The device's own id goes last: whatever fails before, the next start still finds the account.
engine::Task<> ConfirmDeleteDialog::Delete() {
  const auto overlay = ActivityOverlay::Show();
  bool isCut = false;
  if (co_await UnlinkIdentities()) {
    const auto answer = co_await UnlinkCommand::CustomID();
    isCut = HasDone(answer, "id");
    mayBeCut = answer.WasLost();
  }
  if (!isCut) {
    RefreshAccountInfo();
    if (overlay) overlay->Dismiss();
    co_return;
  }
  co_await engine::RealSeconds(1);  // what is still under way must not be written after the end
  SureCall::ForgetMine();
  AppController::ResetApplication();
}
engine::Task<> ConfirmDeleteDialog::KeepAccount() {
  const auto overlay = ActivityOverlay::Show();
  const auto answer = co_await LinkCustomIDToAccountCommand::LinkCustomID();
  if (overlay) overlay->Dismiss();
  if (!answer.result) co_return;  // it is asked again with the next tap
  mayBeCut = false;
  Dismiss();
}

// Opens it from other dialogs.
class DeleteAccountButton : public Component {
  void Created() override {
    Owner().GetInChildren<Tap>(true)->clicked = [] {
      PopupManager::DisablePostNotificationEndShowPopup();
      ConfirmDeleteDialog::Show();
    };
  }
};
REGISTER(DeleteAccountButton)

// The player's number on the back end, for letters to the support.
class PlayFabIdLabel : public Component {
  void FirstFrame() override {
    Show();
    NotificationManager::AddObserver(this, PlayFabManager::LoginNotification, &PlayFabIdLabel::Show);
  }
  void Show() { Owner().Get<Label>()->text = PlayFabManager::PlayFabId(); }
};
REGISTER(PlayFabIdLabel)
}
