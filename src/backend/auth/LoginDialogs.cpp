#include "backend/auth/LoginDialogs.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/StartArguments.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/auth/FacebookLoginRequest.hpp"
#include "backend/auth/FacebookLoginReward.hpp"

namespace cribbage {
REGISTER(FBLoginCompletionDialog)
REGISTER(FBLoginErrorDialog)
REGISTER(GuestLoginConfirmationDialog)
SCREEN(loggedIn, "after a login with the social network") { FBLoginCompletionDialog::Show({}); }
SCREEN(loginFailed, "after a login that failed: loginFailed:Apple") { FBLoginErrorDialog::Show(word.empty()); }

SCREEN(guest, "a new player wants no login") { engine::Open("FBGuestLoginConfirmationDialog"); }

void FBLoginCompletionDialog::Show(std::function<void(std::string)> handler) {
  FacebookLoginReward::Instance().TryGetRewardAfterFacebookLogin([handler](bool alreadyClaimed) {
    auto* dialog =
        LoadView<FBLoginCompletionDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::FBLoginCompletionDialog);
    if (handler) dialog->completionHandler = [handler] { handler({}); };
    dialog->ShowState(alreadyClaimed);
  });
}
void FBLoginCompletionDialog::Created() {
  PresentableCanvas::Created();
  done->clicked = [this] { Dismiss(); };
}
void FBLoginCompletionDialog::ShowState(bool alreadyClaimed) {
  const auto& reward = FacebookLoginReward::Instance();
  withReward->SetActive(reward.ShowFacebookLoginReward());
  withoutReward->SetActive(!reward.ShowFacebookLoginReward());
  rewardClaimed->SetActive(alreadyClaimed);
  rewardNotClaimed->SetActive(!alreadyClaimed);
  coinCountLabel->text = std::to_string(reward.RewarCoins());
}

void FBLoginErrorDialog::Show(bool isFBError, std::function<void()> handler) {
  auto* dialog = LoadView<FBLoginErrorDialog>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::FBLoginErrorDialog);
  dialog->facebookError->SetActive(isFBError);
  dialog->appleError->SetActive(!isFBError);
  dialog->completionHandler = std::move(handler);
}
void FBLoginErrorDialog::Created() {
  PresentableCanvas::Created();
  done->clicked = [this] { Dismiss(); };
}

void GuestLoginConfirmationDialog::Show(const std::string&, Handler guestHandler, Handler fbHandler) {
  if (!FacebookLoginRequest::CanShowGuestLoginConfirmationDialog()) return guestHandler();
  auto* dialog = LoadView<GuestLoginConfirmationDialog>(AssetTypeConfig::GeneralUIView,
                                                        GeneralUIAssetId::FBGuestLoginConfirmationDialog);
  dialog->completionHandlerGuest = std::move(guestHandler);
  dialog->completionHandlerFB = std::move(fbHandler);
}
void GuestLoginConfirmationDialog::Created() {
  PresentableCanvas::Created();
  const auto& reward = FacebookLoginReward::Instance();
  coinContent->SetActive(reward.ShowFacebookLoginReward());
  rewardLabel->text = FormatText("{0} +", {reward.RewarCoins()});
  skipButton->clicked = [this] { Dismiss(); };
  loginButton->clicked = [this] {
    isGuestLoginChoisen = false;
    Dismiss();
  };
}
void GuestLoginConfirmationDialog::Dismiss() {
  AnalyticsManager::FTUE_guestLoginConfirmation(!isGuestLoginChoisen);
  completionHandler = isGuestLoginChoisen ? completionHandlerGuest : completionHandlerFB;
  PresentableCanvas::Dismiss();
}
}
